import { execFileSync } from 'node:child_process';
import { writeFile } from 'node:fs/promises';
import { type Browser, chromium } from 'playwright-core';

export type Point = [x: number, y: number];

/** The machine's Chromium as a drawing machine: it measures paths and turns SVG into pixels. */
export class Renderer {
  private readonly browser: Browser;

  private constructor(browser: Browser) {
    this.browser = browser;
  }

  static async start(): Promise<Renderer> {
    const find = 'command -v chromium chromium-browser google-chrome | head -1';
    const executablePath =
      process.env['CHROMIUM'] ?? execFileSync('sh', ['-c', find]).toString().trim();
    return new Renderer(await chromium.launch({ executablePath }));
  }

  stop(): Promise<void> {
    return this.browser.close();
  }

  /** Writes a drawing as PNG, or as JPEG when the file's name or a quality says so. */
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
    await page.setContent(`<style>body{margin:0}svg{display:block}</style>${fitted}`);
    const pixels = await page.screenshot(
      quality ? { type: 'jpeg', quality } : { type: 'png', omitBackground: true },
    );
    await page.close();
    return pixels;
  }

  /** Paths as rows of points a step apart; a path that lifts the pen gives several rows. */
  async flatten(paths: string[], step: number): Promise<Point[][][]> {
    const page = await this.browser.newPage();
    const flat = await page.evaluate(measure, { paths, step });
    await page.close();
    return flat;
  }
}

export interface Size {
  width: number;
  height: number;
}

/** Runs in the browser. */
function measure({ paths, step }: { paths: string[]; step: number }): Point[][][] {
  return paths.map((d) => {
    const path = document.createElementNS('http://www.w3.org/2000/svg', 'path');
    path.setAttribute('d', d);
    const length = path.getTotalLength();
    const count = Math.max(1, Math.round(length / step));
    const rows: Point[][] = [[]];
    for (let index = 0; index <= count; index++) {
      const { x, y } = path.getPointAtLength((length * index) / count);
      const row = rows[rows.length - 1];
      const last = row[row.length - 1];
      if (last && Math.hypot(x - last[0], y - last[1]) > step * 1.6) rows.push([[x, y]]);
      else row.push([x, y]);
    }
    return rows;
  });
}
