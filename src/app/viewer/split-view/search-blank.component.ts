import { Component } from '@angular/core';

/** The empty first page of the stack beside a list. */
@Component({ selector: 'app-search-blank', template: '' })
export class SearchBlankComponent {}
