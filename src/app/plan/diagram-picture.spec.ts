import { expect, it } from 'vitest';
import { diagramPicture } from './diagram-picture';

const hosts = {
  mainServer: 'main',
  mediaHost: 'media',
  chatProduct: 'chat',
  videoStills: 'stills',
};

it.each([
  { mimeType: 'video/mp4', file: 'game.mp4', picture: 'a.png' },
  { mimeType: 'image/jpeg', file: 'board.jpg', picture: 'board.jpg' },
])('shows an uploaded $mimeType with the file $picture', ({ mimeType, file, picture }) => {
  const folder = 'thumbnail/upload/users/7/key';
  const customPractice = { customType: 'AWSU', mimeType, imageSource: `${folder}/${file}` };
  const address = diagramPicture({ customPractice } as never, hosts, () => undefined);
  expect(address).toBe(`media/${folder}/${picture}`);
});
