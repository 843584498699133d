import { writtenPolicy } from '../local-server/page-policy.ts';

/** The deployment's settings, as far as they matter here. */
interface Hosts {
  mainServer: string;
  framedHosts?: string[];
  analyticsScript?: string;
}

const originOf = (value: unknown): string[] => {
  const url = typeof value === 'string' && /^(?:https?|wss?):/.test(value) && URL.parse(value);
  return url ? [`${url.protocol}//${url.host}`] : [];
};

/**
 * The policy of the page inside the phone apps, with which no server sends one. It runs the app's own
 * scripts alone, and frames only what the deployment names.
 */
export function phonePolicy(settings: Hosts): string {
  const live = settings.mainServer.replace(/^http/, 'ws');
  const servers = [...new Set([live, ...Object.values(settings)].flatMap(originOf))];
  const plain = servers.filter((server) => server.startsWith('http:'));
  const policy = writtenPolicy({
    'connect-src': ["'self'", 'blob:', 'data:', 'https:', ...servers],
    'img-src': plain,
    'media-src': ['https:', ...plain],
    'frame-src': [...servers, ...(settings.framedHosts ?? []).map((host) => `https://${host}`)],
    'script-src': originOf(settings.analyticsScript),
  });
  // Not every web view counts an origin of its own kind as the page's.
  return policy.replaceAll("'self'", "'self' capacitor://localhost");
}

/** Before whatever the page loads. */
export const withPolicy = (page: string, policy: string): string =>
  page.replace(
    /<meta charset[^>]*>/,
    (first) => `${first}<meta http-equiv="Content-Security-Policy" content="${policy}">`,
  );
