/** What the server takes for an e-mail address where an account is looked up or changed. */
export const ADDRESS = /^[a-zA-Z0-9._%-]+@[a-zA-Z0-9.-]+.[a-zA-Z]{2,4}$/;
