import { createHmac, randomBytes, timingSafeEqual } from 'node:crypto';
import { collection, type Store } from '../store.ts';

/** Identifies this server at the storage; not a secret. */
export const ACCESS_KEY_ID = 'LOCALKESTROVAUPLOADS';
export const BUCKET = 'kestrova-uploads';
const LIFETIME = 60 * 60_000;

/** Signs the upload policies. Restoring the samples creates a new one. */
const secrets = collection('storageSecrets', () => [{ secret: randomBytes(24).toString('hex') }]);

const sign = (store: Store, policy: string) =>
  createHmac('sha256', secrets(store)[0].secret).update(policy).digest('hex');

export interface UploadPolicy {
  policy: string;
  signature: string;
}

/** Returns a signed permission to store a file whose key begins with `keyPrefix`. */
export function issuePolicy(store: Store, keyPrefix: string): UploadPolicy {
  const terms = {
    expiration: new Date(Date.now() + LIFETIME).toISOString(),
    conditions: [{ bucket: BUCKET }, ['starts-with', '$key', keyPrefix]],
  };
  const policy = Buffer.from(JSON.stringify(terms)).toString('base64');
  return { policy, signature: sign(store, policy) };
}

/** Returns the reason why a form may not store its file, or undefined if it may. */
export function objectionTo(store: Store, form: URLSearchParams): string | undefined {
  const policy = form.get('policy') ?? '';
  const signature = Buffer.from(form.get('signature') ?? '');
  const expected = Buffer.from(sign(store, policy));
  const isSigned = signature.length === expected.length && timingSafeEqual(signature, expected);
  if (form.get('AWSAccessKeyId') !== ACCESS_KEY_ID) return 'InvalidAccessKeyId';
  if (!isSigned) return 'SignatureDoesNotMatch';
  const { expiration, conditions } = JSON.parse(Buffer.from(policy, 'base64').toString());
  const key = form.get('key') ?? '';
  const isOver = Date.parse(expiration) < Date.now();
  return isOver || !key.startsWith(conditions[1][2]) ? 'AccessDenied' : undefined;
}
