import { readFile } from 'node:fs/promises';
import type { Page } from '@playwright/test';
import { getDocument } from 'pdfjs-dist/legacy/build/pdf.mjs';

export interface PrintedPlan {
  fileName: string;
  title: string;
  pages: string[];
  pictures: number;
  bytes: number;
  /** From the request for the plan to the finished document. */
  ms: number;
}

/** The page that prints a plan by itself. */
export class PrintPage {
  private readonly page: Page;

  constructor(page: Page) {
    this.page = page;
  }

  /** Opens it for a plan, in place of the sample that a deployment names. */
  async print(plan: number): Promise<PrintedPlan> {
    await this.page.route('**/settings.json', async (route) => {
      const settings = await (await route.fetch()).json();
      await route.fulfill({ json: { ...settings, samplePlan: plan } });
    });
    const asked = this.page.waitForRequest(/Planner\/Open\.do/).then(() => Date.now());
    const download = this.page.waitForEvent('download');
    await this.page.goto(new URL('/printPdf', this.page.url()).href);
    const file = await download;
    const ms = Date.now() - (await asked);
    const content = new Uint8Array(await readFile(await file.path()));
    const bytes = content.length;
    return { fileName: file.suggestedFilename(), bytes, ms, ...(await read(content)) };
  }
}

/** What any reader finds in the document. */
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

/** The pictures that a screen reader is told of. */
function countFigures(node: Node | null): number {
  const own = node?.role === 'Figure' ? 1 : 0;
  return (node?.children ?? []).reduce((sum, child) => sum + countFigures(child), own);
}
