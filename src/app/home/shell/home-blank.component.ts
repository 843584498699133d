import { Component } from '@angular/core';

/** Lies under whatever is open beside the feed. */
@Component({ selector: 'app-home-blank', template: '' })
export class HomeBlankComponent {}
