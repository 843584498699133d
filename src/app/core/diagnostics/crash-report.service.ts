/*
 * Switches on crash reports when the service is created in the phone app, and then passes the
 * account ids it is given to the plugin. Plugin calls that fail are only logged.
 */
import { Service } from '@angular/core';
import type { Observable } from 'rxjs';
import { crashReports } from '../device/crash-reports';
import { isNativeApp } from '../device/platform';

/** Adds the signed-in account to the phone's crash reports. */
@Service()
export class CrashReportService {
  constructor() {
    if (isNativeApp()) crashReports.setEnabled({ enabled: true }).catch(logFailure);
  }

  followUser(userAccountIds: Observable<number | undefined>): void {
    if (!isNativeApp()) return;
    userAccountIds.subscribe((id) => {
      // An id that is undefined or 0 makes no call.
      if (id) crashReports.setUserId({ userId: String(id) }).catch(logFailure);
    });
  }

  makeCrash(): void {
    crashReports.crash({ message: 'Crashlytics test :-)' }).catch(logFailure);
  }
}

function logFailure(error: unknown): void {
  console.log('crash reports', error);
}
