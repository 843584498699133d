import { Component } from '@angular/core';

/** Lies under whatever is open beside the list. */
@Component({ selector: 'app-folders-blank', template: '' })
export class FoldersBlankComponent {}
