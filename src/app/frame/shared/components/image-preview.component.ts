import { Component } from '@angular/core';

@Component({ selector: 'app-image-preview', template: '' })
export class ImagePreviewComponent {}
