import { expect, it } from 'vitest';
import { diagramPicture } from './diagram-picture';

const hosts = {
  mainServer: 'main',
  mediaHost: 'media',
  chatProduct: 'chat',
  videoStills: 'stills',
};
const imageSource = 'thumbnail/upload/users/7/key';

it.each([
  {
    name: 'an uploaded video',
    item: { customType: 'AWSU', mimeType: 'video/mp4', imageSource: `${imageSource}/game.mp4` },
    picture: `media/${imageSource}/a.png`,
  },
  {
    name: 'an uploaded picture',
    item: { customType: 'AWSU', mimeType: 'image/jpeg', imageSource: `${imageSource}/board.jpg` },
    picture: `media/${imageSource}/board.jpg`,
  },
  {
    name: 'an older drawing',
    item: { customType: 'CHLK', fileName: '/sketches/7/a.png' },
    picture: 'main/sketches/7/a.png',
  },
])('finds the picture of $name', ({ item, picture }) => {
  const address = diagramPicture({ customPractice: item } as never, hosts, () => undefined);
  expect(address).toBe(picture);
});
