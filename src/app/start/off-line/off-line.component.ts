import { Component } from '@angular/core';

/** The bar above the page that tells of a lost connection. */
@Component({ selector: 'app-off-line', template: '' })
export class OffLineComponent {}
