import type { Feature, MainProcess } from '../mainProcess';
import { ProductConfig } from '../ProductConfig';
import { DiscordClient } from './DiscordClient';

/** Shows in the user's Discord profile which game they work on, where the product has that switched on. */
export function registerChatPresence({ channels }: MainProcess): Feature {
  if (!ProductConfig.discordRichPresenceEnabled) return {};
  const client = new DiscordClient(ProductConfig.discordApplicationId);
  channels.on('update-discord-rich-presence', (_, activity) => client.setActivity(activity));
  return { stop: () => client.close() };
}
