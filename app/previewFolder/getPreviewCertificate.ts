import { X509Certificate } from 'node:crypto';
import { mkdir, readFile } from 'node:fs/promises';
import { join } from 'node:path';
import { replaceFile } from '../files/replaceFile';

export interface Certificate {
  cert: string;
  key: string;
}

const ownName = 'Kelvaro preview';

/**
 * The certificate for previews over HTTPS: the one that the user put into the folder, or one of our own, generated once
 * and renewed when it has expired.
 */
export async function getPreviewCertificate(userDataFolder: string): Promise<Certificate> {
  const folder = join(userDataFolder, 'preview-certificate');
  const files = { cert: join(folder, 'certificate.pem'), key: join(folder, 'private-key.pem') };
  const stored = await readCertificate(files);
  if (stored && !isOwnAndExpired(stored.cert)) return stored;

  // Imported lazily: few users ever preview over HTTPS.
  const { generate } = await import('selfsigned');
  const notAfterDate = new Date();
  notAfterDate.setFullYear(notAfterDate.getFullYear() + 2);
  const made = await generate([{ name: 'commonName', value: ownName }], { keySize: 2048, notAfterDate });
  await mkdir(folder, { recursive: true });
  // The certificate comes last: without it, both are recreated.
  await replaceFile(files.key, async (file) => {
    await file.chmod(0o600);
    await file.writeFile(made.private);
  });
  await replaceFile(files.cert, (file) => file.writeFile(made.cert));
  return { cert: made.cert, key: made.private };
}

async function readCertificate(files: Certificate): Promise<Certificate | null> {
  try {
    return { cert: await readFile(files.cert, 'utf8'), key: await readFile(files.key, 'utf8') };
  } catch (error) {
    if ((error as NodeJS.ErrnoException).code === 'ENOENT') return null;
    throw error;
  }
}

function isOwnAndExpired(cert: string): boolean {
  const { subject, validTo } = new X509Certificate(cert);
  return subject.includes(ownName) && Date.parse(validTo) < Date.now();
}
