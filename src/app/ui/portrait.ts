import { joinUrl } from '../core/http/addresses';
import type { Person } from '../core/records/person';

/** A person as sent in lists, comments and feeds; some ids arrive as text. */
export type ShownPerson = Partial<Omit<Person, 'userAccountId'>> & {
  userAccountId?: number | string;
};

export const DEFAULT_PORTRAIT = './assets/gfx/profilePic.png';

interface PortraitOptions {
  mainServer: string;
  /** Width in px; portraits are stored in 80, 120 and 360. */
  size?: number;
  /** Whether the portrait is for a one-line chip, which uses the smallest size. */
  chip?: boolean;
}

/** Returns the address of a person's portrait, or the app's default picture if there is none. */
export function portraitAddress(
  person: ShownPerson | undefined,
  { mainServer, size = 80, chip = false }: PortraitOptions,
): string {
  if (!person) return DEFAULT_PORTRAIT;
  const stored = chip ? chipPicture(person) : thumbPicture(person, size);
  const own = person.hasProfileImage && `${person.usersDirectory}/profile/${size}_thumb.jpg`;
  const address = person.hasExactProfileImage || stored || own || DEFAULT_PORTRAIT;
  if (address === DEFAULT_PORTRAIT || address.includes('undefined')) return DEFAULT_PORTRAIT;
  return address.includes('https') || address.startsWith('http:')
    ? address
    : joinUrl(mainServer, address);
}

function thumbPicture(person: ShownPerson, size: number): string | undefined {
  const source = person.portraitSrc || person.portraitSource;
  if (source?.includes('noImage.gif')) return DEFAULT_PORTRAIT;
  return inSize(source, size === 120 || size === 360 ? size : 80);
}

function chipPicture({ portraitSource, portraitSrc }: ShownPerson): string | undefined {
  return portraitSource || inSize(portraitSrc, 80);
}

/** Records name only the portrait of size 120; the others are stored beside it. */
function inSize(source: string | undefined, size: number): string | undefined {
  const end = source?.indexOf('-120') ?? -1;
  return end < 0 ? source : `${source?.slice(0, end)}-${size}_thumb.jpg`;
}

export function isAvailableForWork(person: ShownPerson | undefined): boolean {
  return !!person?.profileStatus?.kestrova?.availableForWork;
}
