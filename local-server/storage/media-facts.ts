/*
 * Finds the pixel size of a picture or video, and a video's duration, from the headers alone. The
 * first mebibyte goes to one parser per picture format, each of which returns undefined if the
 * signature isn't its own. If none finds a size, the file is walked as MP4 boxes. Parsers don't
 * check lengths: reading past the end of a buffer throws, and `mediaFacts` turns that into
 * undefined.
 */
import { type FileHandle, open } from 'node:fs/promises';

export interface MediaFacts {
  width: number;
  height: number;
  /** Length of a video in seconds. */
  duration?: number;
}

/** Returns the size of a picture or video. Reads only the necessary part of the file. */
export async function mediaFacts(path: string): Promise<MediaFacts | undefined> {
  // Opened outside the `try`, so a missing file rejects instead of giving undefined.
  const file = await open(path);
  try {
    // Some cameras store a large preview before the photo's size.
    const head = await read(file, 0, 1024 * 1024);
    // The `await` must stay inside the `try`: without it, `finally` would close the file while
    // `videoSize` still reads it.
    return (
      pngSize(head) ?? gifSize(head) ?? webpSize(head) ?? jpegSize(head) ?? (await videoSize(file))
    );
  } catch {
    // The file is incomplete.
    return undefined;
  } finally {
    await file.close();
  }
}

async function read(file: FileHandle, position: number, length: number): Promise<Buffer> {
  const { buffer, bytesRead } = await file.read(Buffer.alloc(length), 0, length, position);
  // Cut to what was read; otherwise the zeros after a short file's end would pass for data.
  return buffer.subarray(0, bytesRead);
}

const startsWith = (head: Buffer, sign: string, at = 0) =>
  head.toString('latin1', at, at + sign.length) === sign;

const pngSize = (head: Buffer) =>
  startsWith(head, '\x89PNG')
    ? { width: head.readUInt32BE(16), height: head.readUInt32BE(20) }
    : undefined;

const gifSize = (head: Buffer) =>
  startsWith(head, 'GIF8')
    ? { width: head.readUInt16LE(6), height: head.readUInt16LE(8) }
    : undefined;

function webpSize(head: Buffer): MediaFacts | undefined {
  if (!startsWith(head, 'WEBP', 8)) return undefined;
  if (startsWith(head, 'VP8X', 12)) {
    // Both sizes are stored less one, in 24 bits: 639 means 640.
    return { width: 1 + head.readUIntLE(24, 3), height: 1 + head.readUIntLE(27, 3) };
  }
  if (startsWith(head, 'VP8L', 12)) {
    const bits = head.readUInt32LE(21);
    return { width: 1 + (bits & 0x3fff), height: 1 + ((bits >> 14) & 0x3fff) };
  }
  return { width: head.readUInt16LE(26) & 0x3fff, height: head.readUInt16LE(28) & 0x3fff };
}

/**
 * Searches a JPEG's segments for its size. Width and height are swapped if the photo is stored
 * rotated.
 */
function jpegSize(head: Buffer): MediaFacts | undefined {
  if (!startsWith(head, '\xff\xd8')) return undefined;
  let isTurned = false;
  // A segment takes two marker bytes plus its length, which counts itself. `continue` also runs
  // this step.
  for (let at = 2; at + 9 < head.length; at += 2 + head.readUInt16BE(at + 2)) {
    const kind = head[at + 1];
    // Orientations 5 to 8 lie on their side. `||=` keeps that if a later segment of this kind has
    // no orientation.
    if (kind === 0xe1) isTurned ||= orientationIn(head.subarray(at + 4)) >= 5;
    // These three kinds lie in the range of frames but carry no size.
    const isFrame = kind >= 0xc0 && kind <= 0xcf && ![0xc4, 0xc8, 0xcc].includes(kind);
    if (!isFrame) continue;
    const [height, width] = [head.readUInt16BE(at + 5), head.readUInt16BE(at + 7)];
    return isTurned ? { width: height, height: width } : { width, height };
  }
  return undefined;
}

function orientationIn(segment: Buffer): number {
  if (!startsWith(segment, 'Exif')) return 1;
  // Offsets inside the Exif data count from here, after "Exif" and two more bytes.
  const tiff = segment.subarray(6);
  const isLittle = startsWith(tiff, 'II');
  const short = (at: number) => (isLittle ? tiff.readUInt16LE(at) : tiff.readUInt16BE(at));
  const start = isLittle ? tiff.readUInt32LE(4) : tiff.readUInt32BE(4);
  for (let entry = 0; entry < short(start); entry++) {
    const at = start + 2 + entry * 12;
    if (short(at) === 0x0112) return short(at + 8);
  }
  return 1;
}

/** MP4 files consist of nested boxes; "moov" describes the video. */
async function videoSize(file: FileHandle): Promise<MediaFacts | undefined> {
  const { size: end } = await file.stat();
  for (let at = 0; at + 8 < end;) {
    const head = await read(file, at, 16);
    const short = head.readUInt32BE(0);
    // 1 means that a 64-bit length follows the name, 0 that the box reaches to the end of the
    // file.
    const length = short === 1 ? Number(head.readBigUInt64BE(8)) : short || end - at;
    // No box is shorter than its header, and a length of 0 would repeat this loop forever.
    if (length < 8) return undefined;
    if (startsWith(head, 'moov', 4)) {
      return length < 32 * 1024 * 1024 ? describedVideo(await read(file, at, length)) : undefined;
    }
    at += length;
  }
  return undefined;
}

function describedVideo(moov: Buffer): MediaFacts | undefined {
  const header = moov.indexOf('mvhd') + 4;
  const isLong = moov[header] === 1;
  // Version 1 has 64-bit times, which move the fields after them.
  const scale = moov.readUInt32BE(header + (isLong ? 20 : 12));
  const length = isLong
    ? Number(moov.readBigUInt64BE(header + 24))
    : moov.readUInt32BE(header + 16);
  for (let at = moov.indexOf('tkhd'); at > 0; at = moov.indexOf('tkhd', at + 4)) {
    // A matrix of nine numbers is followed by width and height, both with 16 bits after the point.
    const matrix = at + 4 + (moov[at + 4] === 1 ? 52 : 40);
    const [width, height] = [36, 40].map((offset) => moov.readUInt32BE(matrix + offset) / 65_536);
    // Tracks without a picture, such as sound, have size 0.
    if (!width || !height) continue;
    // A quarter turn has 0 first and a non-zero second number, so 1920 × 1080 is shown as 1080 ×
    // 1920.
    const isTurned = moov.readInt32BE(matrix) === 0 && moov.readInt32BE(matrix + 4) !== 0;
    const size = isTurned ? { width: height, height: width } : { width, height };
    return { ...size, duration: scale ? length / scale : undefined };
  }
  return undefined;
}
