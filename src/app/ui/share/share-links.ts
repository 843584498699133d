import type { IconName } from '../icon/icon-name';

export interface ShareLink {
  name: string;
  icon: IconName;
  href: string;
}

/** Link that the panel offers to copy. */
export interface CopiedLink {
  url: string;
}

export interface Shared {
  title: string;
  text: string;
  url: string;
}

/** Addresses of the social networks' pages for sharing. */
export interface ShareTargets {
  facebookShare: string;
  twitterShare: string;
  whatsappShare: string;
  /** Account that shares to Twitter mention. */
  twitterAccount: string;
}

/** Returns plain links for sharing; they load nothing from other sites. */
export function shareLinks({ title, text, url }: Shared, targets: ShareTargets): ShareLink[] {
  const both = `${text}\n${url}`;
  return [
    {
      name: 'E-mail',
      icon: 'far-envelope',
      href: `mailto:?${query({ subject: title, body: both })}`,
    },
    {
      name: 'Facebook',
      icon: 'fab-facebook-f',
      href: `${targets.facebookShare}?${query({ u: url })}`,
    },
    {
      name: 'Twitter',
      icon: 'fab-twitter',
      href: `${targets.twitterShare}?${query({ text: title, url, via: targets.twitterAccount })}`,
    },
    { name: 'SMS', icon: 'far-sms', href: `sms:?&${query({ body: both })}` },
    {
      name: 'WhatsApp',
      icon: 'fab-whatsapp',
      href: `${targets.whatsappShare}?${query({ text: both })}`,
    },
  ];
}

/** Writes spaces as "%20", because mail and messaging apps would show a "+". */
function query(fields: Record<string, string>): string {
  return Object.entries(fields)
    .map(([name, value]) => `${name}=${encodeURIComponent(value)}`)
    .join('&');
}

/** Whether the buttons are in view, given how far the page is scrolled. */
export function isInView(
  wasInView: boolean,
  scrolled: number,
  panel: { top: number; height: number; startPosition: number; offsetOveride: number },
): boolean {
  const { top, height, startPosition, offsetOveride } = panel;
  if ((offsetOveride > 0 && scrolled > offsetOveride) || scrolled > top + height) return false;
  return (scrolled < startPosition && offsetOveride === 0) || wasInView;
}
