/*
 * Lets drawing code run without a real canvas: every `getContext` call returns the same fake
 * context, paths ignore their commands, and images decode at once with a size of 60 by 60. Call
 * `layPaper` before the code under test draws.
 */
import { vi } from 'vitest';

/** Replaces the canvas functions that the test browser lacks, so that tests can draw. */
export function layPaper(): void {
  const paper = { canvas: document.createElement('canvas') } as Record<string, unknown>;
  const pen = new Proxy(paper, {
    get: (known, name: string) => {
      if (name === 'measureText') return (text: string) => ({ width: 10 * text.length });
      if (name === 'getTransform') return () => new DOMMatrixStub();
      // Assigned properties land in `paper` and can be read back; any other name yields a function
      // that does nothing.
      return known[name] ?? (() => undefined);
    },
  });
  vi.spyOn(HTMLCanvasElement.prototype, 'getContext').mockReturnValue(pen as never);
  vi.stubGlobal(
    'Path2D',
    class {
      moveTo = lineTo;
      lineTo = lineTo;
      bezierCurveTo = lineTo;
    },
  );
  Object.assign(HTMLImageElement.prototype, { decode: async () => undefined });
  for (const side of ['naturalWidth', 'naturalHeight'] as const) {
    Object.defineProperty(HTMLImageElement.prototype, side, { value: 60, configurable: true });
  }
}

const lineTo = (): void => undefined;

class DOMMatrixStub {
  a = 1;
  b = 0;
}
