/** What the server accepts as an e-mail address of an account. */
export const ADDRESS = /^[a-zA-Z0-9._%+'-]+@[a-zA-Z0-9.-]+.[a-zA-Z]{2,4}$/;
