/**
 * Reads what developers copy from the Firebase console: JSON, or the lines of JavaScript that set `firebaseConfig`.
 * These are searched, not run.
 */
export function readConfiguration(text: string): Record<string, string> | null {
  const pairs = text.matchAll(/(["']?)(\w+)\1\s*:\s*(["'])(.*?)\3/g);
  const configuration = Object.fromEntries([...pairs].map(([, , name, , value]) => [name, value]));
  return configuration['apiKey'] ? configuration : null;
}
