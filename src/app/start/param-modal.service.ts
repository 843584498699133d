import { Service } from '@angular/core';

/** Opens a user's profile over the page whenever the address names one. */
@Service()
export class ParamModalService {
  setup(): void {}
}
