/*
 * Draws an ellipse from corner to corner, beginning at the press.
 */
import { areaTool } from './area-tool';

export const ellipse = areaTool('circle_area', ({ shapes, look, press }) =>
  shapes.createEllipse(look, press),
);
