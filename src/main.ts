import './old-browsers';
import { bootstrapApplication } from '@angular/platform-browser';
import { AppComponent } from './app/app.component';
import { appConfig } from './app/app.config';
import { inIframe } from './app/core/device/platform';
import { holdSplash } from './app/core/device/splash';
import { importPart } from './app/core/import-part';
import { loadSettings } from './app/core/settings';
import { openStore } from './app/core/storage.service';
import { isInFrame } from './app/start/page-ahead.service';

// The built scripts call `importPart` in place of `import`, other scripts on the page `inIframe`, and
// old animations `play` and `stop`.
const empty = () => console.log('emptyfunction');
Object.assign(window, { importPart, inIframe, play: empty, stop: empty });
holdSplash();
void openStore();
// Loads the frame's code while the app starts. A failure is reported when the frame opens.
if (isInFrame(location.pathname)) import('./app/frame/tabs/tabs.page').catch(() => undefined);
loadSettings()
  .then((settings) => bootstrapApplication(AppComponent, appConfig(settings)))
  .catch((error) => console.error('strapping', error));
