import { inject, Service } from '@angular/core';
import {
  BehaviorSubject,
  distinctUntilChanged,
  filter,
  finalize,
  firstValueFrom,
  map,
  type Observable,
} from 'rxjs';
import { ApiService } from '../api.service';
import { ServerReachService } from '../server-reach.service';
import { parseSportDefinitions, type SportDefinition } from './sport-definition';

/** A category of a sport. The drills section reads more of its fields. */
export interface SportCategoryEntry {
  userCategory: boolean;
  sportCategoryId: number;
  categoryName: string;
  [field: string]: unknown;
}

interface CategoriesReply {
  sportCodeId: number;
  languages: { languageCode: string; sportCategories: SportCategoryEntry[] }[];
}

/** A sport as links and notifications name it. The first name that is known is used. */
export interface NamedSport {
  sportCodeId?: number;
  sportName?: string;
  sportFolder?: string;
}

export type SportCategories = SportCategoryEntry[] | Record<number, SportCategoryEntry[]>;

/** The server's list of sports, loaded once per start. */
@Service()
export class SportDefinitionsService {
  private readonly api = inject(ApiService);
  private readonly reach = inject(ServerReachService);
  private readonly loaded = new BehaviorSubject(false);
  readonly didLoad = this.loaded.pipe(distinctUntilChanged());
  sportDefinitions: SportDefinition[] = [];
  /** The categories of all sports; undefined until they have loaded. */
  private readonly categories = new BehaviorSubject<CategoriesReply[] | undefined>(undefined);
  private isAskingCategories = false;

  constructor() {
    this.ask().subscribe((sports) => {
      if (sports) return this.take(sports);
      // Without the list no sport can be shown, so keep trying.
      const ask = () => firstValueFrom(this.ask());
      void this.reach.untilAnswered(ask).then((list) => this.take(list));
    });
  }

  private ask(): Observable<SportDefinition[] | undefined> {
    // Without a time to live, the stored list is used only when the server can't be reached.
    const path = 'drills/i/v5/xml/sportsDefinitions.xml';
    const options = {
      responseType: 'text',
      isGood: (body: unknown) => !!readSports(body),
    } as const;
    const reply = this.api.getApiData<string>(path, {}, options);
    return reply.pipe(map(({ body }) => readSports(body)));
  }

  private take(sports: SportDefinition[]): void {
    this.sportDefinitions = sports;
    this.loaded.next(true);
  }

  getSportDefByName(name: string): SportDefinition | undefined {
    return this.sportDefinitions.find((sport) => sport.sportName === name);
  }

  getSportByFolderName(name: string): SportDefinition | undefined {
    const wanted = name === 'Soccer' ? 'Football' : name;
    return this.sportDefinitions.find(
      (sport) => sport.drillsDirectory === wanted || sport.subscriptionSportName === wanted,
    );
  }

  getSportDefById(id: number): SportDefinition | undefined {
    return this.sportDefinitions.find((sport) => sport.sportCodeId === id);
  }

  getAllSports(): SportDefinition[] {
    return this.sportDefinitions;
  }

  getSportCodeId(name: string): number | undefined {
    return this.getSportDefByName(name)?.sportCodeId;
  }

  getSportName(id: number): string {
    return this.getSportDefById(id)?.sportName ?? 'Sport';
  }

  getFolderById(id: number): string {
    return this.getSportDefById(id)?.drillsDirectory ?? 'Sport';
  }

  /** Waits for the list, because a link to the sport may have just started the app. */
  async findSport(named: NamedSport): Promise<SportDefinition | undefined> {
    const { sportCodeId, sportName, sportFolder } = named;
    if (!sportCodeId && !sportName && !sportFolder) return undefined;
    await firstValueFrom(this.didLoad.pipe(filter(Boolean)));
    return (
      (sportCodeId && this.getSportDefById(sportCodeId)) ||
      (sportName && this.getSportDefByName(sportName)) ||
      (sportFolder && this.getSportByFolderName(sportFolder)) ||
      undefined
    );
  }

  /** Finds the sport that is named in one segment of a path. */
  async snifSport(path: string): Promise<SportDefinition | undefined> {
    await firstValueFrom(this.didLoad.pipe(filter(Boolean)));
    for (const piece of path.split('/')) {
      const sport = this.getSportByFolderName(piece);
      if (sport) return sport;
    }
    console.log('sniffed failed');
    return undefined;
  }

  /** The drill categories of one sport, or of every sport by id when none is given. */
  getCategories(
    sportId: number | undefined,
    userOnly: boolean,
    languageCode: string,
  ): Observable<SportCategories | undefined> {
    if (!this.categories.value && !this.isAskingCategories) {
      this.isAskingCategories = true;
      this.api
        .getKv<CategoriesReply[]>(
          '/drills/SportCategories.do',
          {},
          { ttl: 3600, isGood: Array.isArray },
        )
        .pipe(finalize(() => (this.isAskingCategories = false)))
        .subscribe({ next: (reply) => this.categories.next(reply), error: () => undefined });
    }
    return this.categories.pipe(
      map((reply) => reply && pickCategories(reply, sportId, userOnly, languageCode)),
    );
  }
}

function readSports(document: unknown): SportDefinition[] | undefined {
  if (!document || typeof document !== 'string') return undefined;
  try {
    const sports = parseSportDefinitions(document);
    return sports.length ? sports : undefined;
  } catch (error) {
    console.error(error);
    return undefined;
  }
}

function pickCategories(
  reply: CategoriesReply[],
  sportId: number | undefined,
  userOnly: boolean,
  languageCode: string,
): SportCategories {
  const inLanguage = (entry: CategoriesReply | undefined) =>
    entry?.languages?.find((language) => language.languageCode === languageCode)?.sportCategories ??
    [];
  if (!sportId) {
    return Object.fromEntries(
      reply.filter(Boolean).map((entry) => [entry.sportCodeId, inLanguage(entry)]),
    );
  }
  const categories = inLanguage(reply.find((entry) => entry?.sportCodeId === sportId));
  return userOnly ? categories.filter((category) => category.userCategory) : categories;
}
