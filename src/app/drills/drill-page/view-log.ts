import type { IDrill } from '../../core/records/drill';
import { sharedPath } from '../../item/drill-fields';

/** The picture by whose address the server counts a view; values go as they stand. */
export function viewLogAddress(
  server: string,
  drill: IDrill,
  userLogBeanId: number | undefined,
  fromNewsfeed: boolean,
): string {
  const { pracSportName = '', practiceVariantId } = drill;
  return (
    `${server}/AddLogEvent.do?u=${userLogBeanId ?? ''}&t=prac&s=${pracSportName}` +
    `&p=/${sharedPath(drill)}&practiceId=${practiceVariantId}&dec=none${fromNewsfeed ? '&stc=true' : ''}`
  );
}
