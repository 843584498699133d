import { Component } from '@angular/core';

/** Lies under whatever is open beside a list. */
@Component({ selector: 'app-search-blank', template: '' })
export class SearchBlankComponent {}
