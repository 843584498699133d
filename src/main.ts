import { bootstrapApplication } from '@angular/platform-browser';
import { AppComponent } from './app/app.component';
import { appConfig } from './app/app.config';
import { inIframe } from './app/core/device/platform';
import { holdSplash } from './app/core/device/splash';
import { loadSettings } from './app/core/settings';
import { openStore } from './app/core/storage.service';
import { isInFrame } from './app/start/page-ahead.service';

// Scripts beside the app ask the page for it; old animations call the other two.
const empty = () => console.log('emptyfunction');
Object.assign(window, { inIframe, play: empty, stop: empty });
holdSplash();
void openStore();
// The frame's code comes while the app begins. Whoever opens the frame says what failed.
if (isInFrame(location.pathname)) import('./app/frame/tabs/tabs.page').catch(() => undefined);
loadSettings()
  .then((settings) => bootstrapApplication(AppComponent, appConfig(settings)))
  .catch((error) => console.error('strapping', error));
