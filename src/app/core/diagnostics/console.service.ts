import { inject, Service } from '@angular/core';
import { AnalyticsService } from '../analytics.service';
import { withoutSecrets } from '../http/addresses';
import { DevelopmentService } from './development.service';

/** Errors that are not reported, because they are harmless or come from sending a report. */
const IGNORED = [
  'no elements in sequence',
  'Keyboard does not have web',
  "Cannot read property 'isProxied'",
  "evaluating 'i.isProxied'",
  'Missing response info',
  'EmailForm',
];

/** Silences the console for users, and reports its errors as analytics events instead. */
@Service()
export class ConsoleService {
  private readonly analytics = inject(AnalyticsService);
  private readonly development = inject(DevelopmentService);
  private readonly own = { log: console.log, error: console.error };
  private consolesEnabled = true;
  private reporting = false;

  constructor() {
    void this.development.isDevelopment().then((isDevelopment) => !isDevelopment && this.silence());
  }

  toggleConsole(): 'Console On' | 'Console off' {
    if (this.consolesEnabled) {
      this.silence();
      return 'Console off';
    }
    this.consolesEnabled = true;
    Object.assign(console, this.own);
    return 'Console On';
  }

  private silence(): void {
    this.consolesEnabled = false;
    console.log = () => undefined;
    console.error = (first?: unknown, ...rest: unknown[]) => this.report(first, rest);
  }

  private report(first: unknown, rest: unknown[]): void {
    // Errors in the report itself are ignored, or the reports would never end.
    if (this.reporting) return;
    this.reporting = true;
    try {
      const details = joined(rest);
      if (IGNORED.some((text) => details.includes(text))) return;
      this.analytics.logEvent(`kv_3_24_${withoutQueries(asText(first))}`, {
        eventAction: withoutQueries(details).slice(0, 99) || 'Failed to grab error',
        eventLabel: 'console.error',
      });
    } catch {
      // This can't be reported anywhere else.
    } finally {
      this.reporting = false;
    }
  }
}

/** Removes the values in addresses, because they may name people. */
const withoutQueries = (text: string): string => withoutSecrets(text).replace(/\?[^\s"]*/g, '?');

function joined(details: unknown[]): string {
  const texts: string[] = [];
  for (const detail of details) {
    try {
      texts.push(asText(detail));
    } catch (failure) {
      texts.push(String(failure), (details[0] as Error | undefined)?.stack ?? 'No Stack');
      break;
    }
  }
  return texts.join(', ');
}

function asText(value: unknown): string {
  // An error has no enumerable members, so its JSON would be empty.
  if (value instanceof Error) return String(value);
  return typeof value === 'object' ? JSON.stringify(value) : String(value);
}
