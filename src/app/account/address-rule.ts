/** What the server accepts as an e-mail address when an account is looked up or changed. */
export const ADDRESS = /^[a-zA-Z0-9._%-]+@[a-zA-Z0-9.-]+.[a-zA-Z]{2,4}$/;
