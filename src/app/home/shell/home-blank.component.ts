import { Component } from '@angular/core';

/** The empty page below everything that opens beside the feed. */
@Component({ selector: 'app-home-blank', template: '' })
export class HomeBlankComponent {}
