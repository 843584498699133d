import { HttpClient, HttpHeaders, HttpErrorResponse, HttpResponse } from '@angular/common/http';
import { inject, Service } from '@angular/core';
import { catchError, from, map, type Observable, of, switchMap, tap, throwError } from 'rxjs';
import { EndPointService } from './end-point.service';
import { stampAddress, withoutSecrets } from './http/addresses';
import { fileAddress } from './http/own-addresses';
import { lostSessionIn } from './http/lost-session';
import { withPatience } from './http/patience';
import { queryOf, type Values } from './http/query';
import { ResponseCacheService } from './http/response-cache.service';
import { isWholePage } from './http/whole-page';
import { LocalLiveService } from './local-live.service';
import { OfflineService } from './offline.service';
import { SETTINGS } from './settings';
import type { CachedResponse } from './storage.service';

type Headers = Record<string, string>;

/** What a request may say besides its path and its values. */
export interface CallOptions {
  /** Seconds for which the reply may serve again. */
  ttl?: number;
  /** Leaves the loading bar out of it, and says nothing of a failure. */
  quiet?: boolean;
  /** Whether a lost session is renewed first. */
  sessionHandling?: boolean;
  /** What a POST carries; named values travel as a form. */
  body?: Values | URLSearchParams | FormData;
  /**
   * For an address that answers with a page of the site: only others' pages count as no reply. Where the
   * page doesn't name the product, a word in small letters by which it is known.
   */
  page?: boolean | string;
  /** How long the server may keep silent, where that is longer than usual; ms. */
  patience?: number;
  /** Whether a record is what was asked for. Any other fails as an unreadable one does. */
  isGood?: (body: unknown) => boolean;
}

/** How a read may use what was read before. */
export interface ReadOptions {
  ttl?: number;
  responseType?: 'text' | 'json';
  /** Takes a stored reply of any age. */
  cacheFirst?: boolean;
  /** Asks no server, whether anything is stored or not. */
  storedOnly?: boolean;
  /** Asks the server also where a stored reply is still fresh. */
  anew?: boolean;
  /** Keeps nothing of the reply. */
  noCache?: boolean;
  /** Whether a reply is what was asked for. Any other counts as none, and replaces nothing stored. */
  isGood?: (body: unknown) => boolean;
  /** How long the server may keep silent, where that is longer than usual; ms. */
  patience?: number;
}

const ACCEPT = { Accept: 'application/xml' };
const heads = (isQuiet?: boolean): Headers => ({
  ...ACCEPT,
  ...(isQuiet && { ignoreLoadingBar: '' }),
});
const FORM = { 'Content-Type': 'application/x-www-form-urlencoded' };

/**
 * Builds server addresses and sends every request. `ttl` is a time to live in seconds. A failure
 * reaches the caller as the bare HTTP status, except from `getKv` and `getJsonResponse`, which hand
 * on the client's error.
 */
@Service()
export class ApiService {
  private readonly http = inject(HttpClient);
  private readonly settings = inject(SETTINGS);
  private readonly cache = inject(ResponseCacheService);
  private readonly localLive = inject(LocalLiveService);
  private readonly mainHostName = new URL(this.settings.mainServer).host;
  readonly apiUrl = this.chooseServer();
  private online = true;
  private readonly scripts = new Map<string, Promise<true>>();

  constructor() {
    inject(OfflineService).networkConnected.subscribe((connected) => (this.online = connected));
  }

  private chooseServer(): string {
    const endPoint = inject(EndPointService);
    if (endPoint.isTavrelApp()) return endPoint.getTavrelHost();
    if (endPoint.isTestInstanceApp()) return endPoint.getTestInstanceHost();
    return this.settings.mainServer;
  }

  /** Adds a script of the app to the page, once; fails when it does not load. */
  loadScript(src: string, marker: string): Promise<true> {
    // Whoever comes second waits for a script that is still on its way.
    const loading = this.scripts.get(marker) ?? this.addScript(src, marker);
    this.scripts.set(marker, loading);
    return loading;
  }

  private addScript(src: string, marker: string): Promise<true> {
    const loaded = [...document.scripts].some((script) => script.src.includes(marker));
    if (loaded) return Promise.resolve(true);
    return new Promise((resolve, reject) => {
      const script = document.createElement('script');
      Object.assign(script, { src, type: 'text/javascript', charset: 'utf-8', async: false });
      script.onload = () => resolve(true);
      script.onerror = () => {
        script.remove();
        this.scripts.delete(marker);
        reject(new Error(`The script ${marker} did not load.`));
      };
      document.head.append(script);
    });
  }

  formatErrors(error: HttpErrorResponse): Observable<never> {
    // A session that could not be renewed is no fault to report.
    if (typeof error === 'string') return throwError(() => error);
    if (error instanceof HttpErrorResponse) {
      console.error('An error occurred at :', withoutSecrets(error.message));
      console.error(`Backend returned code ${error.status}, `);
    }
    return throwError(() => error.status || 'Something bad happened; please try again later.');
  }

  absoluteGetText(address: string, headers?: Headers): Observable<string> {
    return this.text(this.http.get(address, { headers, responseType: 'text' }), true);
  }

  getFullUrl(path: string, ttl: number, params: unknown = ''): string {
    const address = this.localLive.localSwitch(this.joined(path));
    return stampAddress(address, typeof params === 'string' ? params : '', ttl, Date.now());
  }

  getKvText(
    path: string,
    values?: Values,
    { ttl = -1, quiet = false, page, patience }: CallOptions = {},
  ): Observable<string> {
    const address = this.getFullUrl(path, ttl, written(values));
    const context = withPatience(patience);
    const request = this.http
      .get(address, { headers: heads(quiet), context, responseType: 'text' })
      .pipe(tap((body) => this.refusePage(body, page)));
    return this.formatted(ttl > 0 ? this.orAsReadBefore(request, address, ttl) : request);
  }

  /** Reads a page whose path stands in a record; one that would have the server act is not asked for. */
  getPage(path: string, values: Values, ttl: number, page?: string): Observable<string> {
    return fileAddress(this.getFullUrl(path, ttl), 'page')
      ? this.getKvText(path, values, { ttl, page })
      : throwError(() => 404);
  }

  /** What was read once can be read again where no server is in reach. */
  private orAsReadBefore(
    request: Observable<string>,
    address: string,
    ttl: number,
  ): Observable<string> {
    // Apart from the replies that serve in place of a request.
    const key = `${address}&unreached`;
    return request.pipe(
      tap((body) => this.addToCache(new HttpResponse({ body, url: address }), ttl, key)),
      catchError((error: HttpErrorResponse) => {
        if (error.status && error.status !== 200) return throwError(() => error);
        return this.serveFromStorage<string>(key).pipe(
          switchMap(({ body }) => (body === undefined ? throwError(() => error) : of(body))),
        );
      }),
    );
  }

  getKv<T>(
    path: string,
    values?: Values,
    { ttl = -1, quiet, sessionHandling = true, patience, isGood }: CallOptions = {},
  ): Observable<T> {
    const params = written(values);
    const query = sessionHandling ? params : `${params && `${params}&`}liosss=n`;
    const context = withPatience(patience);
    const address = this.getFullUrl(path, ttl, query);
    return this.http.get<T>(address, { headers: heads(quiet), context }).pipe(
      tap((body) => {
        if (isGood && !isGood(body)) throw notAskedFor('Something else in place of the record');
      }),
    );
  }

  serveFromStorage<T>(
    address: string,
    reason?: CachedResponse['wasCached'],
  ): Observable<CachedResponse<T>> {
    return from(this.cache.getFromUrl<T>(address)).pipe(
      map((entry) => (entry ? { ...entry, wasCached: reason } : { wasCached: 'noCached' })),
    );
  }

  getTextResponse(address: string): Observable<HttpResponse<string>> {
    const check = tap(({ body }: HttpResponse<string>) => this.refusePage(body ?? ''));
    return this.formatted(this.readText(address).pipe(check));
  }

  private readText(address: string, patience?: number): Observable<HttpResponse<string>> {
    const options = { headers: ACCEPT, context: withPatience(patience) };
    return this.http.get(address, { ...options, responseType: 'text', observe: 'response' });
  }

  getJsonResponse<T>(address: string, patience?: number): Observable<HttpResponse<T>> {
    const options = { headers: ACCEPT, context: withPatience(patience) };
    return this.http.get<T>(address, { ...options, observe: 'response' });
  }

  /** Keeps a reply, unless it only says that nobody is signed in. */
  addToCache(reply: HttpResponse<unknown>, ttl: number, address = reply.url): void {
    const text = typeof reply.body === 'string' ? reply.body : (JSON.stringify(reply.body) ?? '');
    if (!address || text.includes('no role') || lostSessionIn(reply.body, address)) return;
    this.cache.put(address, reply.body, ttl, reply.url ?? address);
  }

  doGet<T>(
    address: string,
    ttl: number,
    responseType: 'text' | 'json',
    { noCache = false, isGood = isNoPage, patience }: ReadOptions = {},
  ): Observable<CachedResponse<T>> {
    if (responseType !== 'text' && responseType !== 'json') {
      return throwError(() => 'responseType not done yet....');
    }
    const request = (
      responseType === 'text'
        ? this.formatted(this.readText(address, patience))
        : this.getJsonResponse(address, patience)
    ) as Observable<HttpResponse<T>>;
    return request.pipe(
      // Under the request's own address: the reply's may have lost part of its query on the way.
      tap((reply) => {
        if (!isGood(reply.body)) throw new Error('The reply is not what was asked for.');
        if (!noCache) this.addToCache(reply, ttl, address);
      }),
      map((reply) => ({ body: reply.body ?? undefined })),
      catchError((error) => {
        console.error('api got error beta', error?.status ?? error);
        return this.serveFromStorage<T>(address, 'http error');
      }),
    );
  }

  /**
   * Reads through the response cache: a stored reply serves while it is fresh, when the caller
   * asks for it first, when the device is offline and when the server fails.
   */
  getApiData<T>(
    path: string,
    values: Values,
    options: ReadOptions = {},
  ): Observable<CachedResponse<T>> {
    const { ttl = 0, cacheFirst, storedOnly, responseType = 'json', anew } = options;
    const address = this.getFullUrl(path, ttl, written(values));
    if (!this.online) return this.serveFromStorage<T>(address, 'offline');
    if (storedOnly) return this.serveFromStorage<T>(address, 'cacheFirst');
    if (anew) return this.doGet<T>(address, ttl, responseType, options);
    return from(this.cache.getFromUrl<T>(address)).pipe(
      switchMap((entry) => {
        if (entry && cacheFirst) return of({ ...entry, wasCached: 'cacheFirst' as const });
        if (entry?.ttl && entry.ttl > Date.now())
          return of({ ...entry, wasCached: 'ttl' as const });
        return this.doGet<T>(address, ttl, responseType, options);
      }),
    );
  }

  postKv<T>(
    path: string,
    form: Values | URLSearchParams,
    { ttl = -1, quiet, patience }: CallOptions = {},
  ): Observable<T> {
    const address = this.getFullUrl(path, ttl);
    const options = { headers: { ...heads(quiet), ...FORM }, context: withPatience(patience) };
    return this.formatted(this.http.post<T>(address, written(form), options));
  }

  postJsonContent<T>(path: string, body: unknown, ttl = 0, withCredentials = true): Observable<T> {
    const headers = { Accept: 'application/json', 'Content-Type': 'application/json' };
    const address = this.getFullUrl(path, ttl);
    return this.formatted(this.http.post<T>(address, body, { headers, withCredentials }));
  }

  /** The values travel in the address, or, where there is a `body`, not at all. */
  postKvText(
    path: string,
    values?: Values,
    { ttl = -1, body, page, patience }: CallOptions = {},
  ): Observable<string> {
    const address = body ? this.joined(path) : this.getFullUrl(path, ttl, written(values));
    const isMultipart = body instanceof FormData;
    const headers: Headers = isMultipart ? {} : { ...ACCEPT, ...FORM };
    const content = isMultipart ? body : body && written(body);
    const context = withPatience(patience);
    const options = { headers, context, withCredentials: true, responseType: 'text' } as const;
    return this.text(this.http.post(address, content ?? '{}', options), page);
  }

  /** Values are written as they are: callers encode them. */
  kvJSONPost(
    path: string,
    object: object,
    withCredentials = true,
    headers: Headers = {},
  ): Observable<string> {
    const body = Object.entries(object)
      .map(([name, value]) => `${name}=${value}&`)
      .join('');
    const options = {
      headers: { ...headers, ...FORM },
      withCredentials,
      responseType: 'text',
    } as const;
    return this.text(this.http.post(this.apiUrl + path, body, options));
  }

  absoluteGetText25(address: string): Observable<string> {
    const full = address.includes('http') ? address : this.apiUrl + address;
    return this.text(this.http.get(full, { responseType: 'text' }));
  }

  absoluteGet<T>(address: string, withCredentials = false): Observable<T> {
    return this.formatted(this.http.get<T>(address, { withCredentials }));
  }

  absolutePost<T>(address: string, object: unknown): Observable<T> {
    return this.formatted(this.http.post<T>(address, JSON.stringify(object)));
  }

  absolutePostForm<T>(
    address: string,
    body: string | FormData,
    headers: Headers = {},
    withCredentials = false,
  ): Observable<T> {
    return this.formatted(this.http.post<T>(address, body, { headers, withCredentials }));
  }

  get<T>(path: string, withCredentials = true, params: Headers = {}): Observable<T> {
    return this.formatted(this.http.get<T>(this.apiUrl + path, { withCredentials, params }));
  }

  put<T>(path: string, object: unknown = {}, withCredentials = false): Observable<T> {
    const body = JSON.stringify(object);
    return this.formatted(this.http.put<T>(this.apiUrl + path, body, { withCredentials }));
  }

  post<T>(
    path: string,
    object: unknown = {},
    withCredentials = true,
    headers: Headers = {},
  ): Observable<T> {
    const options = { headers: new HttpHeaders(headers), withCredentials };
    return this.formatted(this.http.post<T>(this.apiUrl + path, JSON.stringify(object), options));
  }

  formPost(path: string, form: Values, options: CallOptions = {}): Observable<string> {
    const { ttl = -1, page, patience } = options;
    const address = this.getFullUrl(path, ttl);
    const context = withPatience(patience);
    const sending = { headers: FORM, context, responseType: 'text' } as const;
    return this.text(this.http.post(address, written(form), sending), page);
  }

  delete<T>(path: string, withCredentials = true): Observable<T> {
    return this.formatted(this.http.delete<T>(this.apiUrl + path, { withCredentials }));
  }

  /** A path that is a complete address stays as it is. */
  private joined(path: string): string {
    const complete = path.includes(this.mainHostName) || path.startsWith('http');
    return complete ? path : `${this.apiUrl}/${path}`;
  }

  private text(request: Observable<string>, page?: CallOptions['page']): Observable<string> {
    return this.formatted(request.pipe(tap((body) => this.refusePage(body, page))));
  }

  /**
   * A page in the place of a text fails as one in the place of a record does. Where the site answers
   * with a `page`, that is known by a word.
   */
  private refusePage(body: string, page: CallOptions['page'] = false): void {
    if (!isWholePage(body)) return;
    const isOurs =
      page === true
        ? namesProduct(body, this.settings.productWord)
        : page && body.toLowerCase().includes(page);
    if (isOurs) return;
    throw notAskedFor('A page in place of the reply');
  }

  private formatted<T>(request: Observable<T>): Observable<T> {
    return request.pipe(catchError((error) => this.formatErrors(error)));
  }
}

const notAskedFor = (statusText: string) => new HttpErrorResponse({ status: 200, statusText });

/** The sign-in page of a network may hold our address, to lead back there: as a part of that the word doesn't count. */
const namesProduct = (page: string, word: string): boolean =>
  new RegExp(`(?<![\\w.@/%-])${word}(?![\\w@/%-]|[.:]\\w)`, 'i').test(page);

const isNoPage = (body: unknown): boolean => typeof body !== 'string' || !isWholePage(body);

function written(values: Values | URLSearchParams | undefined): string {
  if (!values) return '';
  return values instanceof URLSearchParams ? `${values}` : queryOf(values);
}
