/** Where the page runs, which decides what the user can do after the reset. */
export type Platform = 'phone browser' | 'desktop browser' | 'phone app';

export interface SuccessParts {
  /** Shows the user beside the form and in the message. */
  userInside: boolean;
  userBelow: boolean;
  storeButton: boolean;
  signInButton: boolean;
  siteLink: boolean;
}

/**
 * Returns what to show after the reset. A phone's browser leads to the app or the web site; on a
 * desktop the user signs in here.
 */
export function successParts(platform: Platform): SuccessParts {
  const onPhone = platform !== 'desktop browser';
  const canSignIn = platform !== 'phone browser';
  return {
    userInside: onPhone,
    userBelow: canSignIn,
    storeButton: onPhone,
    signInButton: canSignIn,
    siteLink: onPhone,
  };
}

/**
 * Returns the two values of a mailed link: its first two parameters, whatever their names. Returns
 * nothing if one is missing.
 */
export function linkValues(search: string): { ui: string; e: string } | undefined {
  const [ui, e] = [...new URLSearchParams(search).values()];
  return ui && e ? { ui, e } : undefined;
}
