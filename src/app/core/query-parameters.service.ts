import { inject, Service } from '@angular/core';
import { JsonParserService } from './json-parser.service';

/**
 * A parameter of the address that opened the app. Texts that can be read as numbers are converted.
 */
export interface OpenParameter {
  name: string | number | boolean;
  value?: string | number | boolean;
}

/** Keeps the parameters of the address that started the app, or of the link that opened it. */
@Service()
export class QueryParametersService {
  private readonly json = inject(JsonParserService);
  /** Undefined until there were any. Values are still URL-encoded. */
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
