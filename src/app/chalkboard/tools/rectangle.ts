/*
 * Draws a rectangle from corner to corner, beginning at the press.
 */
import { areaTool } from './area-tool';

export const rectangle = areaTool('rectangle_area', ({ shapes, look, press }) =>
  shapes.createRectangle(look, press),
);
