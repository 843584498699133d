import { inject, Service } from '@angular/core';
import { EndPointService } from './end-point.service';
import { SETTINGS } from './settings';

const LOCALHOST = 'http://localhost';

/** Replaces the main server in an address by the server of the page's own deployment. */
@Service()
export class LocalLiveService {
  private readonly settings = inject(SETTINGS);
  private readonly endPoint = inject(EndPointService);

  localSwitch(address: string): string {
    const { mainServer, allLocalhost, stagingHost, virtualMachine } = this.settings;
    if (!address.startsWith(mainServer)) {
      // With a virtual machine, paths without a host belong to the developer's own machine.
      const isPath = !/^(https?:|\.\/)/.test(address);
      return virtualMachine && isPath ? LOCALHOST + address : address;
    }
    const path = address.slice(mainServer.length);
    if (allLocalhost || (stagingHost && location.hostname === stagingHost)) {
      return location.origin + path;
    }
    if (virtualMachine) return (location.port === '9999' ? LOCALHOST : virtualMachine) + path;
    if (this.endPoint.isTavrelApp()) return this.endPoint.getTavrelHost() + path;
    if (this.endPoint.isTestInstance() || this.endPoint.isTestInstanceApp()) {
      return this.endPoint.getTestInstanceHost() + path;
    }
    return address;
  }
}
