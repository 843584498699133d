import { readFile } from 'node:fs/promises';
import type { Page } from '@playwright/test';
import { getDocument } from 'pdfjs-dist/legacy/build/pdf.mjs';

export interface PrintedPlan {
  fileName: string;
  title: string;
  pages: string[];
  pictures: number;
  bytes: number;
  /** Time from requesting the plan to the finished document (ms). */
  ms: number;
}

/** The page that prints a plan as soon as it opens. */
export class PrintPage {
  private readonly page: Page;

  constructor(page: Page) {
    this.page = page;
  }

  /** Opens the page for this plan instead of the sample plan named in the settings. */
  async open(plan: number): Promise<void> {
    await this.page.route('**/settings.json', async (route) => {
      const settings = await (await route.fetch()).json();
      await route.fulfill({ json: { ...settings, samplePlan: plan } });
    });
    await this.page.goto(new URL('/printPdf', this.page.url()).href);
  }

  async print(plan: number): Promise<PrintedPlan> {
    const asked = this.page.waitForRequest(/Planner\/Open\.do/).then(() => Date.now());
    const download = this.page.waitForEvent('download');
    await this.open(plan);
    const file = await download;
    const ms = Date.now() - (await asked);
    const content = new Uint8Array(await readFile(await file.path()));
    const bytes = content.length;
    return { fileName: file.suggestedFilename(), bytes, ms, ...(await read(content)) };
  }
}

/** Reads the document's title, texts and number of pictures, as other programs would. */
async function read(data: Uint8Array) {
  const document = await getDocument({ data, verbosity: 0 }).promise;
  const { info } = (await document.getMetadata()) as unknown as { info: { Title: string } };
  const pages: string[] = [];
  let pictures = 0;
  for (let number = 1; number <= document.numPages; number++) {
    const page = await document.getPage(number);
    const { items } = await page.getTextContent();
    pages.push(items.map((item) => ('str' in item ? item.str : '')).join(' '));
    pictures += countFigures((await page.getStructTree()) as Node);
  }
  return { title: info.Title, pages, pictures };
}

interface Node {
  role?: string;
  children?: Node[];
}

/** Counts the pictures that are announced to screen readers. */
function countFigures(node: Node | null): number {
  const own = node?.role === 'Figure' ? 1 : 0;
  return (node?.children ?? []).reduce((sum, child) => sum + countFigures(child), own);
}
