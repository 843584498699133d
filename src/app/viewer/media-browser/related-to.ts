import type { ShownPerson } from '../../ui/portrait';
import type { MoreProps } from '../content-item';

/** The thread, folder, notification or profile whose items are shown. */
export interface RelatedTo {
  type: 'answer' | 'folder' | 'notification' | 'profile';
  /** The thread whose attachments are shown. */
  answer?: { title?: string };
  folder?: {
    folderName: string;
    /** Markup. */
    description?: string;
    /** Path of the folder's picture on the main server. */
    icon?: string;
    /** The theme of a specially designed folder. */
    bespokeClass?: string;
  };
  profile?: ShownPerson;
  /** The second line for a notification or profile. */
  subHeading?: string;
}

/** Returns the title and second line of the header. */
export function headingOf({ type, answer, folder, profile, subHeading }: RelatedTo) {
  switch (type) {
    case 'answer':
      return { title: answer?.title, line: 'Linked media' };
    case 'notification':
      return { title: 'Notfication', line: subHeading };
    case 'profile':
      return { title: profile?.fullName, line: subHeading };
    case 'folder':
      return { title: folder?.folderName, line: undefined };
  }
}

export function browserProps({ type, folder }: RelatedTo): MoreProps {
  return {
    inMediaBrowser: true,
    ...(type === 'folder' && { sportHub: true }),
    ...(type === 'folder' && folder?.bespokeClass && { noInteraction: true }),
  };
}
