/**
 * Matches what the forms accept as an e-mail address. The domain needs an ending, because people
 * forget the ".com".
 */
export const EMAIL_PATTERN =
  /^[a-z0-9.!#$%&'*+/=?^_`{|}~-]+@(?:[a-z0-9-]+\.)+[a-z][a-z0-9-]*[a-z0-9]$/i;
