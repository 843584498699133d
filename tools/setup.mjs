/*
 * Installs missing packages and Chromium. This file runs with any version of Node, so it uses only
 * old features. Everything after it runs with the version from the packages.
 */
import { execFileSync, spawn, spawnSync } from 'node:child_process';
import { createHash } from 'node:crypto';
import { existsSync, mkdirSync, readFileSync, writeFileSync } from 'node:fs';
import { delimiter, dirname, join, relative } from 'node:path';
import { fileURLToPath } from 'node:url';

export const root = join(dirname(fileURLToPath(import.meta.url)), '..');
const isWindows = process.platform === 'win32';
const mark = join(root, 'node_modules/.installed');

/** Runs a command in the repository and shows its output. Ends the process if it fails. */
export function run(command, args, env = {}) {
  const result = spawnSync(command, args, {
    cwd: root,
    stdio: 'inherit',
    env: { ...process.env, ...env },
    shell: isWindows,
  });
  if (result.error) console.error(String(result.error));
  if (result.status !== 0) process.exit(result.status || 1);
}

/**
 * Runs a command in parallel with others, until `signal` ends it. Resolves to whether it succeeded.
 * Its output is shown at the end.
 */
export function runBeside(name, command, args, { signal, ...options } = {}) {
  return new Promise((resolve) => {
    const output = [];
    const ending = isWindows ? { shell: true } : { signal };
    const child = spawn(command, args, { cwd: root, ...ending, ...options });
    // On Windows, the signal would only end the shell around the command.
    const endAll = () => {
      if (child.exitCode === null) spawnSync('taskkill', ['/t', '/f', '/pid', String(child.pid)]);
    };
    if (isWindows && signal) signal.addEventListener('abort', endAll);
    for (const stream of [child.stdout, child.stderr]) {
      if (stream) stream.on('data', (part) => output.push(part));
    }
    child.on('error', (error) => output.push(Buffer.from(`${error}\n`)));
    child.on('close', (code) => {
      console.log(`\n--- ${name}\n${Buffer.concat(output)}`);
      resolve(code === 0);
    });
  });
}

export function installPackages() {
  const lock = createHash('sha256')
    .update(readFileSync(join(root, 'package-lock.json')))
    .digest('hex');
  if (existsSync(mark) && readFileSync(mark, 'utf8') === lock) return;
  if (isWindows && process.execPath.includes('node_modules')) {
    // This process runs with the Node from the packages, which Windows can't replace meanwhile.
    const script = relative(root, process.argv[1]);
    console.error(`The packages have changed. Please run this once: node ${script}`);
    process.exit(1);
  }
  console.log('Installing packages ...');
  run('npm', ['ci', '--no-audit', '--no-fund', '--loglevel', 'error']);
  mkdirSync(dirname(mark), { recursive: true });
  writeFileSync(mark, lock);
}

/** The headless shell comes first, because it needs a fifth less processor time. */
const BROWSERS = ['chromium-headless-shell', 'chromium', 'chromium-browser', 'google-chrome'];

/** Where Macs and Windows keep Chrome and Edge, which are not in `PATH` there. */
const BROWSER_PLACES = {
  darwin: [
    '/Applications/Google Chrome.app/Contents/MacOS/Google Chrome',
    '/Applications/Chromium.app/Contents/MacOS/Chromium',
    '/Applications/Microsoft Edge.app/Contents/MacOS/Microsoft Edge',
  ],
  win32: ['Google/Chrome/Application/chrome.exe', 'Microsoft/Edge/Application/msedge.exe'].flatMap(
    (place) =>
      ['ProgramFiles', 'ProgramFiles(x86)', 'LocalAppData'].map((folder) =>
        join(process.env[folder] || '', place),
      ),
  ),
};

/**
 * Returns the path in the environment variable CHROMIUM, or that of an installed Chromium or Chrome,
 * on Macs and Windows also of Edge; empty if there is none.
 */
export function findChromium() {
  if (process.env.CHROMIUM) return process.env.CHROMIUM;
  const folders = (process.env.PATH || '').split(delimiter);
  const inPath = BROWSERS.flatMap((name) => folders.map((folder) => join(folder, name)));
  return [...inPath, ...(BROWSER_PLACES[process.platform] || [])].find(existsSync) || '';
}

/** Installs packages with apt. Throws if that is not possible without a password. */
function installWithApt(...packages) {
  const isRoot = process.getuid && process.getuid() === 0;
  const apt = isRoot ? [] : ['sudo', '-n'];
  const call = (errors, ...args) => {
    const [command, ...rest] = [...apt, 'apt-get', ...args];
    execFileSync(command, rest, { stdio: ['ignore', 'ignore', errors] });
  };
  // Fails on systems without apt. That is no error, so its message is hidden.
  call('ignore', '--version');
  call('inherit', 'update', '-qq');
  call('inherit', 'install', '-y', '-qq', ...packages);
}

/** Installs Chromium for the browser tests, if apt is available. */
export function installChromium() {
  if (findChromium()) return;
  console.log('Installing Chromium ...');
  try {
    try {
      installWithApt('chromium-headless-shell');
    } catch {
      installWithApt('chromium');
    }
  } catch {
    console.error('Chromium is missing: install it, or name it in the variable CHROMIUM.');
    process.exit(1);
  }
}

/**
 * Returns the program that controls Safari on a Mac, or a browser with Safari's engine on Linux;
 * empty if there is none.
 */
export function findSafari() {
  if (isWindows) return '';
  const onLinux = 'command -v Xvfb >&2 && command -v WebKitWebDriver';
  const search = `command -v safaridriver || { ${onLinux}; }`;
  return spawnSync('sh', ['-c', search]).stdout.toString().trim();
}

/** Installs a browser with Safari's engine, if apt is available. */
export function installSafari() {
  if (findSafari()) return;
  console.log("Installing a browser with Safari's engine ...");
  try {
    installWithApt('webkit2gtk-driver', 'xvfb');
  } catch {
    console.log("There is no browser with Safari's engine here, so its tests are left out.");
  }
}
