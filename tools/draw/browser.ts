import { readFile, writeFile } from 'node:fs/promises';
import { type Browser, chromium } from '@playwright/test';
import { findChromium } from '../setup.mjs';

/** Returns the app's font as CSS, so that texts in pictures look the same on every machine. */
async function lato(): Promise<string> {
  const faces = [400, 700].map(async (weight) => {
    const file = `../../node_modules/@fontsource/lato/files/lato-latin-${weight}-normal.woff2`;
    const font = await readFile(new URL(file, import.meta.url), 'base64');
    return `@font-face{font-family:Lato;font-weight:${weight};src:url(data:font/woff2;base64,${font})}`;
  });
  return (await Promise.all(faces)).join('');
}

export type Point = [x: number, y: number];

/** Uses Chromium to render SVG and to measure its paths. */
export class Renderer {
  private readonly browser: Browser;

  private constructor(browser: Browser) {
    this.browser = browser;
  }

  static async start(): Promise<Renderer> {
    return new Renderer(await chromium.launch({ executablePath: findChromium() }));
  }

  stop(): Promise<void> {
    return this.browser.close();
  }

  /** Writes a drawing as a PNG, or as a JPEG if the file's name ends in ".jpg". */
  async write(svg: string, file: URL, size: Size, quality = 70): Promise<void> {
    await writeFile(
      file,
      await this.pixels(svg, size, file.pathname.endsWith('.jpg') ? quality : undefined),
    );
  }

  async pixels(svg: string, { width, height }: Size, quality?: number): Promise<Buffer> {
    const page = await this.browser.newPage({ viewport: { width, height } });
    const fitted = svg.replace(
      /^<svg([^>]*)>/,
      (_, rest: string) =>
        `<svg${rest.replace(/ (width|height)="[^"]*"/g, '')} width="${width}" height="${height}">`,
    );
    await page.setContent(
      `<style>${await lato()}body{margin:0}svg{display:block}</style>${fitted}`,
    );
    await page.evaluate(() => document.fonts.ready);
    const pixels = await page.screenshot(
      quality ? { type: 'jpeg', quality } : { type: 'png', omitBackground: true },
    );
    await page.close();
    return pixels;
  }

  /** Returns a PDF document with one SVG on each A4 page. */
  async print(pages: string[], landscape: boolean): Promise<Buffer> {
    const page = await this.browser.newPage();
    const style = `${await lato()}body{margin:0}body>svg{display:block;width:100vw;height:100vh;break-after:page}`;
    await page.setContent(`<style>${style}</style>${pages.join('')}`);
    await page.evaluate(() => document.fonts.ready);
    const printed = await page.pdf({ format: 'A4', landscape, printBackground: true });
    await page.close();
    return printed;
  }

  /**
   * Yields the frames of a video. `still` is drawn once, `draw` returns the moving parts of a
   * frame.
   */
  async *frames(
    size: Size,
    still: string,
    count: number,
    draw: (frame: number) => string,
  ): AsyncGenerator<Buffer> {
    const { width, height } = size;
    const page = await this.browser.newPage({ viewport: size });
    const layer = (id: string, inside: string) =>
      `<svg id="${id}" xmlns="http://www.w3.org/2000/svg" width="${width}" height="${height}" style="position:absolute">${inside}</svg>`;
    await page.setContent(
      `<style>${await lato()}body{margin:0}</style>${layer('still', still)}${layer('moving', '')}`,
    );
    for (let frame = 0; frame < count; frame++) {
      await page.locator('#moving').evaluate((svg, drawn) => {
        svg.innerHTML = drawn;
      }, draw(frame));
      yield await page.screenshot({ type: 'png' });
    }
    await page.close();
  }

  /**
   * Converts paths into rows of points with the distance `step`. A path with several separate lines
   * gives several rows.
   */
  async flatten(paths: string[], step: number): Promise<Point[][][]> {
    const drawn = paths.map((d) => `<path d="${d}"/>`).join('');
    const svg = `<svg xmlns="http://www.w3.org/2000/svg" width="100" height="100">${drawn}</svg>`;
    return (await this.outlines(svg, step)).shapes.map(({ rows }) => rows);
  }

  /** Returns the outlines and colours of all paths in a drawing. */
  async outlines(svg: string, step = 0.3): Promise<Size & { shapes: Outline[] }> {
    const page = await this.browser.newPage();
    await page.setContent(svg);
    const outlines = await page.evaluate(measure, step);
    await page.close();
    return outlines;
  }
}

/** A path in the coordinates of the whole drawing. */
export interface Outline {
  rows: Point[][];
  fill: string;
  stroke: string;
  thickness: number;
}

export interface Size {
  width: number;
  height: number;
}

/** Runs in the browser. */
function measure(step: number): Size & { shapes: Outline[] } {
  const svg = document.querySelector('svg') as SVGSVGElement;
  const shapes = [...svg.querySelectorAll('path')].map((path): Outline => {
    const matrix = path.getCTM() as DOMMatrix;
    const scale = Math.hypot(matrix.a, matrix.b);
    const length = path.getTotalLength();
    const count = Math.max(1, Math.round((length * scale) / step));
    const rows: Point[][] = [[]];
    for (let index = 0; index <= count; index++) {
      const { x, y } = path.getPointAtLength((length * index) / count).matrixTransform(matrix);
      const row = rows[rows.length - 1];
      const last = row[row.length - 1];
      if (last && Math.hypot(x - last[0], y - last[1]) > step * 1.6) rows.push([[x, y]]);
      else row.push([x, y]);
    }
    const { fill, stroke, strokeWidth } = getComputedStyle(path);
    const paint = (colour: string) => (colour === 'none' ? '' : colour);
    return {
      rows,
      fill: paint(fill),
      stroke: paint(stroke),
      thickness: parseFloat(strokeWidth) * scale,
    };
  });
  return { width: svg.width.baseVal.value, height: svg.height.baseVal.value, shapes };
}
