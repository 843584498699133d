import { inject, Service } from '@angular/core';
import { firstValueFrom } from 'rxjs';
import { ApiService } from '../../core/api.service';
import { tryReadLenient } from '../../core/lenient-reader';
import { SETTINGS } from '../../core/settings';
import type { Sport } from '../../core/sports/sport-definition';
import { searchAddress } from '../../frame/search-address';

const CATEGORIES_TTL = 60_000;

/** Finds the app's page for links to the web site that don't name an item. */
@Service()
export class SitePagesService {
  private readonly api = inject(ApiService);
  private readonly host = new URL(inject(SETTINGS).mainServer).host;
  private readonly categories = new Map<string, Promise<{ catFolder?: string }[]>>();

  /**
   * Returns a category of drills, or else a search for the last part of the address; nothing for
   * other sites.
   */
  async routeOf(address: string, { drillsDirectory = '' }: Sport): Promise<string[] | undefined> {
    if (!address.includes(`https://${this.host}`)) return undefined;
    const categories = await this.categoriesOf(drillsDirectory);
    const category = categories.find(({ catFolder }) => catFolder && address.includes(catFolder));
    if (category?.catFolder) return ['/app/drills', drillsDirectory, category.catFolder];
    const name = address.replace(/\/$/, '').split('/').at(-1);
    return name ? searchAddress(name) : undefined;
  }

  private categoriesOf(directory: string): Promise<{ catFolder?: string }[]> {
    const known = this.categories.get(directory);
    if (known) return known;
    const request = this.api.getKvText(
      `drills/${directory}/catJSON.js`,
      {},
      { ttl: CATEGORIES_TTL },
    );
    const reading = firstValueFrom(request).then((text) => tryReadLenient<[]>(text) ?? []);
    this.categories.set(directory, reading);
    reading.catch(() => this.categories.delete(directory));
    return reading;
  }
}
