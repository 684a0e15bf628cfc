/** Remembers the active connection. A key is only stored encrypted, with the service that it may be sent to. */
import { existsSync, mkdirSync, readFileSync, rmSync, writeFileSync } from 'node:fs';
import { dirname } from 'node:path';
import type { SecretStorage } from '@shell/api';
import { writeAtOnce } from '../files/moveAndRemove';
import { isTool, type Machine } from './machine';
import type { ProviderConnection } from './Providers';
import { executable } from './tools';

/** Null when none is stored, or when it can't be used any more. */
export function load(file: string, secrets: SecretStorage, machine: Machine): ProviderConnection | null {
  try {
    const stored = JSON.parse(readFileSync(file, 'utf8'));
    if (!stored.encrypted) return isTool(stored.provider) && isUsable(stored, machine) ? stored : null;
    if (!secrets.isAvailable()) return null;
    const connection = JSON.parse(secrets.decrypt(Buffer.from(stored.encrypted, 'base64')));
    return connection.provider === 'api' && isUsable(connection, machine) ? connection : null;
  } catch {
    return null;
  }
}

function isUsable(connection: ProviderConnection, machine: Machine): boolean {
  const { provider, endpoint, key, models, model } = connection;
  const canAnswer = provider === 'api' ? endpoint && key : executable(machine, provider);
  return !!canAnswer && Array.isArray(models) && models.includes(model!);
}

/** An empty file beside the other: there is a connection whose key isn't remembered. */
const getMarker = (file: string): string => `${file}.unremembered`;

/** Whether there was a connection that the user hasn't forgotten, also if `load` doesn't find it. */
export const wasConnected = (file: string): boolean => existsSync(file) || existsSync(getMarker(file));

/** Without a connection, or with a key that isn't to be remembered, what was stored is removed. */
export function save(file: string, secrets: SecretStorage, connection: ProviderConnection | null): void {
  const isApi = connection?.provider === 'api';
  if (!connection || (isApi && !connection.remember)) {
    rmSync(file, { force: true });
    rmSync(getMarker(file), { force: true });
    if (!connection) return;
    mkdirSync(dirname(file), { recursive: true });
    writeFileSync(getMarker(file), '');
    return;
  }
  if (isApi && !secrets.isAvailable())
    throw new Error('Secure storage is unavailable. Leave Remember off to continue.');
  const text = JSON.stringify(connection);
  const stored = isApi
    ? JSON.stringify({ encrypted: Buffer.from(secrets.encrypt(text)).toString('base64') })
    : text;
  mkdirSync(dirname(file), { recursive: true });
  writeAtOnce(file, stored);
  rmSync(getMarker(file), { force: true });
}
