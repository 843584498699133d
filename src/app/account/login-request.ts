/** The page that describes the signed-in user; a login is forwarded to it. */
export const USER_PAGE = 'drills/iphone/app2010/properties.jsp';
