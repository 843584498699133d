import { registerPlugin } from '@capacitor/core';
import { isNativeApp } from './platform';

interface DebugBuildPlugin {
  isDebug(): Promise<{ value: boolean }>;
}

const debugBuild = registerPlugin<DebugBuildPlugin>('DebugBuild');

/** Whether this is a developers' build of the phone app. */
export async function isDebugDevice(): Promise<boolean> {
  if (!isNativeApp()) return false;
  return debugBuild.isDebug().then(
    ({ value }) => value,
    () => false,
  );
}
