import type { IconName } from '../icon/icon-name';

export interface ShareLink {
  name: string;
  icon: IconName;
  href: string;
}

export interface Shared {
  title: string;
  text: string;
  url: string;
}

/** The networks' own pages for sharing an address. */
export interface ShareTargets {
  facebookShare: string;
  twitterShare: string;
  whatsappShare: string;
  /** The account named in shares to Twitter. */
  twitterAccount: string;
}

/** Plain links by which an address can be handed on; none of them loads anything into this page. */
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

/** Mail and message programs take "+" for itself, so blanks are written as "%20". */
function query(fields: Record<string, string>): string {
  return Object.entries(fields)
    .map(([name, value]) => `${name}=${encodeURIComponent(value)}`)
    .join('&');
}

/** Whether the buttons stand in view, by how far the page around them is scrolled. */
export function isInView(
  wasInView: boolean,
  scrolled: number,
  panel: { top: number; height: number; startPosition: number; offsetOveride: number },
): boolean {
  const { top, height, startPosition, offsetOveride } = panel;
  if ((offsetOveride > 0 && scrolled > offsetOveride) || scrolled > top + height) return false;
  return (scrolled < startPosition && offsetOveride === 0) || wasInView;
}
