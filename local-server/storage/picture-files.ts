import { writeFileSync } from 'node:fs';
import { type FilesFolder, newFilePath } from './stored-files.ts';

/** Paths of the pictures that the app sends. Each lies in a folder of its own. */
export const pictureFiles = {
  /** Of a drawing or animation. */
  drawing: ({ authorId, key }: { authorId: number; key: string }): string =>
    `/upload/users/${authorId}/${key}/drawing.png`,
  /** Of a group, by the name in its address. */
  group: (name: string): string => `/upload/groups/${name.replace('.png', '')}/picture.png`,
  /** A plan's first page, by the folder in its record. */
  page: (directory: string): string => `${directory}/page.png`,
  /** By an address such as "/users/7/profile/k2x-80_thumb.jpg"; "" for all other addresses. */
  portrait: (address: string): string => {
    const [, id, key] = /^\/?users\/(\d+)\/profile\/(\w+)-\d+(?:_thumb)?\.jpg$/.exec(address) ?? [];
    return key ? `/upload/users/${id}/${key}/portrait.png` : '';
  },
};

/** Stores a PNG in Base64. It is on the disk when this returns. */
export function storePicture(store: FilesFolder, path: string, image: string): void {
  writeFileSync(newFilePath(store, path)!, Buffer.from(image, 'base64'), { flush: true });
}
