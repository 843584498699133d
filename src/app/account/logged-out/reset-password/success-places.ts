/** Where the page runs, as far as it matters for the way on. */
export type Place = 'phone browser' | 'desktop browser' | 'phone app';

export interface SuccessParts {
  /** The user beside the form and in the message. */
  userInside: boolean;
  userBelow: boolean;
  storeButton: boolean;
  signInButton: boolean;
  siteLink: boolean;
}

/** A phone's browser sends on to the app or the web site, a desk signs in right here. */
export function successParts(place: Place): SuccessParts {
  const onPhone = place !== 'desktop browser';
  const canSignIn = place !== 'phone browser';
  return {
    userInside: onPhone,
    userBelow: canSignIn,
    storeButton: onPhone,
    signInButton: canSignIn,
    siteLink: onPhone,
  };
}

/**
 * The two values of a mailed link: its first two parameters, whatever they are called. Absent
 * unless both are there.
 */
export function linkValues(search: string): { ui: string; e: string } | undefined {
  const [ui, e] = [...new URLSearchParams(search).values()];
  return ui && e ? { ui, e } : undefined;
}
