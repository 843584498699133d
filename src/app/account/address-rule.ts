/** An e-mail address, in all forms. Its domain needs an ending: people forget the ".com". */
export const ADDRESS = /^[a-z0-9.!#$%&'*+/=?^_`{|}~-]+@(?:[a-z0-9-]+\.)+[a-z][a-z0-9-]*[a-z0-9]$/i;
