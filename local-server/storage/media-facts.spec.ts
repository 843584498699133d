/*
 * Checks that the JPEG search steps over long segments to reach the size, using a sample photo and
 * a temporary file.
 */
import { mkdtemp, readFile, rm, writeFile } from 'node:fs/promises';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { expect, it } from 'vitest';
import { mediaFacts } from './media-facts.ts';

it("finds a photo's size behind large previews", async () => {
  const photo = await readFile(join(import.meta.dirname, '../samples/media/netball-shot.jpg'));
  const preview = Buffer.alloc(60_002);
  // Marker 0xffe2 and length 0xea60 = 60,000; the length counts its own two bytes but not the
  // marker, hence 60,002.
  preview.writeUInt32BE(0xffe2_ea60);
  const folder = await mkdtemp(join(tmpdir(), 'photo-'));
  const path = join(folder, 'a.jpg');
  await writeFile(path, Buffer.concat([photo.subarray(0, 2), preview, preview, photo.subarray(2)]));
  expect(await mediaFacts(path)).toEqual({ width: 360, height: 640 });
  await rm(folder, { recursive: true });
});
