import { inject, Service } from '@angular/core';
import { JsonParserService } from './json-parser.service';

/** One parameter of the address that opened the app; texts that read as numbers are numbers. */
export interface OpenParameter {
  name: string | number | boolean;
  value?: string | number | boolean;
}

/** Keeps the parameters with which the app was launched, or opened by a link. */
@Service()
export class QueryParametersService {
  private readonly json = inject(JsonParserService);
  /** Absent until there were any. Values are still URL-encoded. */
  openQueryParams: OpenParameter[] | undefined;

  setOpenParams(address: string | undefined): void {
    if (!address) return;
    this.openQueryParams = address
      .slice(address.indexOf('?') + 1)
      .split('&')
      .map((part) => {
        const [name, value] = part.split('=');
        return this.json.strictAll<OpenParameter>({ name, value });
      });
  }
}
