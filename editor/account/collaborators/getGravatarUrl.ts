import { isLoopbackUrl } from '@foundation/browser/isLoopbackUrl';
import { ProductConfig } from '@foundation/ProductConfig';
import { md5 } from 'js-md5';

/** The public service that serves avatars by e-mail address. Services on this computer have avatars of their own. */
const getAvatarServiceUrl = (): string =>
  isLoopbackUrl(ProductConfig.servicesUrl) ? ProductConfig.servicesUrl : 'https://www.gravatar.com';

export function getGravatarUrl(email: string, { size }: { size: number } = { size: 40 }): string {
  return `${getAvatarServiceUrl()}/avatar/${md5(email.trim().toLowerCase())}?s=${size}&d=retro`;
}
