/** The page that describes the signed-in user; a login is forwarded to it. */
export const USER_PAGE = 'drills/iphone/app2010/properties.jsp';

export function loginFields(userName: string, password: string): string {
  return `userName=${encodeURIComponent(userName)}&password=${encodeURIComponent(password)}`;
}
