import { md5 } from 'js-md5';

/** The public service that serves avatars by e-mail address. */
const avatarServiceUrl = 'https://www.gravatar.com';

export function getGravatarUrl(email: string, { size }: { size: number } = { size: 40 }): string {
  return `${avatarServiceUrl}/avatar/${md5(email.trim().toLowerCase())}?s=${size}&d=retro`;
}
