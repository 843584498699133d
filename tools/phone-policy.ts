import { writtenPolicy } from '../local-server/page-policy.ts';

/** The deployment's settings that matter here. */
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
 * Returns the Content Security Policy for the page in the phone apps, where no server can send one.
 * It allows only the app's own scripts, and frames only from the configured hosts.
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
  // Some web views don't count "capacitor://localhost" as 'self'.
  return policy.replaceAll("'self'", "'self' capacitor://localhost");
}

/** Adds the policy to the page, before anything that it loads. */
export const withPolicy = (page: string, policy: string): string =>
  page.replace(
    /<meta charset[^>]*>/,
    (first) => `${first}<meta http-equiv="Content-Security-Policy" content="${policy}">`,
  );
