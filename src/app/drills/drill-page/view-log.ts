import type { IDrill } from '../../core/records/drill';
import { sharedPath } from '../../item/drill-fields';

/**
 * Returns the address of an invisible picture by which the server counts a view. The values must
 * not be encoded.
 */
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
