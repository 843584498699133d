import { readFile, writeFile } from 'node:fs/promises';
import { join } from 'node:path';

const SECURE_STORAGE = 'capacitor-secure-storage-plugin/android';

/** What today's Android tools refuse in a plugin, by file: the old text, and the new one. */
const CORRECTIONS: [file: string, old: string, now: string][] = [
  [`${SECURE_STORAGE}/build.gradle`, "'proguard-android.txt'", "'proguard-android-optimize.txt'"],
  [
    `${SECURE_STORAGE}/src/main/java/com/whitestein/securestorage/SecureStoragePluginPlugin.java`,
    'import com.getcapacitor.NativePlugin;\n',
    '',
  ],
];

/** Corrects the installed plugins, so that the Android app can be compiled. */
export async function mendPlugins(modules: string): Promise<void> {
  for (const [file, old, now] of CORRECTIONS) {
    const path = join(modules, file);
    const text = await readFile(path, 'utf8');
    if (text.includes(old)) await writeFile(path, text.replace(old, now));
  }
}
