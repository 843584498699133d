import { Service } from '@angular/core';
import { DetailColumn } from '../viewer/split-view/detail-column';

/** Whether a favourite is open beside the list. */
@Service()
export class FavouritesService extends DetailColumn {}
