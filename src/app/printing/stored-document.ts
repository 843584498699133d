import { joinUrl } from '../core/http/addresses';
import type { Settings } from '../core/settings';
import type { SessionEntityBean } from '../plan/session-plan';

type DocumentFields = Pick<
  SessionEntityBean,
  'directory' | 'fileType' | 'pdfUrl' | 'publishedSessionUrl' | 'resourceLocation'
>;
type Hosts = Pick<Settings, 'cloudStorage' | 'conversationUploads' | 'mainServer' | 'uploadBucket'>;

export interface StoredDocument {
  /** Empty if the plan has no document. */
  address: string;
  /**
   * A file from a conversation, an upload that needs a temporary link, or a file on the web site.
   */
  kind: 'conversation' | 'upload' | 'site';
}

/** Returns where the document of a plan is stored, which depends on how it was created. */
export function storedDocument(plan: DocumentFields, hosts: Hosts): StoredDocument {
  const { fileType, resourceLocation } = plan;
  // Lists may leave out both fields.
  const published = plan.publishedSessionUrl ?? '';
  const bucket = `${hosts.cloudStorage}/${hosts.uploadBucket}`;
  let address = plan.pdfUrl ?? '';
  if (!address && resourceLocation) {
    address = resourceLocation.startsWith('standard')
      ? resourceLocation
      : `standard${resourceLocation}`;
  }
  if (address && fileType === 'application/pdf') address = `${hosts.mainServer}/${address}`;
  else if (address.includes('sessionUploads/conversation')) {
    return { address: `${hosts.conversationUploads}/${address}`, kind: 'conversation' };
  } else if (address.includes('sessionUploads') || address.startsWith('standard')) {
    address = `${bucket}/${address}`;
  }
  if (address.includes('.jsp')) {
    const name = published.slice(published.lastIndexOf('/'), published.lastIndexOf('-'));
    address = published && `${plan.directory}${name}.pdf`;
  }
  if (address.startsWith(bucket) || address.includes('sessionUploads')) {
    return { address, kind: 'upload' };
  }
  const isWhole = address.includes(new URL(hosts.mainServer).host);
  const whole = address && !isWhole ? joinUrl(hosts.mainServer, address) : address;
  return { address: whole.replace('|', '%7C'), kind: 'site' };
}
