/** A made-up person at a social network; `about` says what happens when they sign in. */
export interface SampleIdentity {
  id: string;
  email?: string;
  firstName: string;
  lastName: string;
  about: string;
}

export type Network = 'google' | 'facebook' | 'apple';

export const sampleIdentities: Record<Network, SampleIdentity[]> = {
  google: [
    {
      id: '104410010001',
      email: 'coach@kestrova.test',
      firstName: 'Robin',
      lastName: 'Ashdown',
      about: 'Known: signs in at once',
    },
    {
      id: '104410010002',
      email: 'colleague@kestrova.test',
      firstName: 'Maya',
      lastName: 'Thornbury',
      about: 'Has an account with a password, which is linked',
    },
    {
      id: '104410010003',
      email: 'nia.calder@kestrova.test',
      firstName: 'Nia',
      lastName: 'Calder',
      about: 'New: gets an account',
    },
    {
      id: '104410010004',
      email: 'staff@kestrova.test',
      firstName: 'Iris',
      lastName: 'Calloway',
      about: 'Refused: the address belongs to another Google account',
    },
  ],
  facebook: [
    {
      id: '559012',
      email: 'noor@kestrova.test',
      firstName: 'Noor',
      lastName: 'Haddad',
      about: 'Known: signs in at once',
    },
    {
      id: '559013',
      email: 'jonas@kestrova.test',
      firstName: 'Jonas',
      lastName: 'Weir',
      about: 'Has an account with a password, which is linked',
    },
    {
      id: '559014',
      email: 'tess.arden@kestrova.test',
      firstName: 'Tess',
      lastName: 'Arden',
      about: 'New: refused, as new people register by e-mail first',
    },
  ],
  apple: [
    {
      id: '000731.4f2a.0912',
      email: 'kim.doran@kestrova.test',
      firstName: 'Kim',
      lastName: 'Doran',
      about: 'New: gets an account',
    },
  ],
};
