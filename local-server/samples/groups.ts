/** A club or school whose members share a folder. */
export interface Group {
  voucherId: number;
  voucherCode: string;
  organisation: string;
  voucherAdmin: boolean;
  /** 0 for none. */
  sessionFolderId: number;
  /** The app sends the group's id under this name. It equals `voucherId`. */
  noltVoucherId?: number;
  title?: string;
  /** Account id of the administrator who added the member. */
  addedBy?: number;
  /** Paths of pictures; "" for none. */
  groupIcon: string;
  sponsorIcon: string;
  bannerImage: string;
}

const ICONS = '/drills/img/groupIcons';
const none = { groupIcon: '', sponsorIcon: '', bannerImage: '' };

const group = (id: number, title: string, more: Partial<Group>): Group => ({
  voucherId: id,
  noltVoucherId: id,
  voucherCode: `group${id}`,
  organisation: title,
  title,
  voucherAdmin: false,
  sessionFolderId: 0,
  ...none,
  ...more,
});

/** The hockey club of most sample coaches. */
export const club = (voucherAdmin = false): Group =>
  group(41, 'Larkfield Hockey Club', {
    voucherCode: 'larkf26',
    sessionFolderId: 990_041,
    groupIcon: `${ICONS}/larkfield.svg`,
    bannerImage: '/drills/img/groupBanners/hockey.svg',
    voucherAdmin,
  });

/** Shares the club's folder. */
export const juniors = (): Group =>
  group(42, 'Larkfield Juniors', {
    sessionFolderId: 990_041,
    groupIcon: `${ICONS}/juniors.svg`,
  });

export const academy = (voucherAdmin = false): Group =>
  group(43, 'Ponte Football Academy', {
    sessionFolderId: 990_031,
    groupIcon: `${ICONS}/ponte.svg`,
    bannerImage: '/drills/img/groupBanners/football.svg',
    voucherAdmin,
  });

/** Has no pictures and no folder. */
export const league = (): Group => group(44, 'Southern Coaches’ League', {});

/** Has a badge, but no folder yet. */
export const startingClub = (): Group =>
  group(45, 'Eastgate Netball', { groupIcon: `${ICONS}/eastgate.svg` });

export const school = (): Group =>
  group(31, 'Fernhill School', {
    voucherCode: 'fernh24',
    sessionFolderId: 990_031,
    groupIcon: `${ICONS}/fernhill.svg`,
  });
