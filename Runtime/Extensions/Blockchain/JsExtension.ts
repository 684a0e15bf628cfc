import { declareSections } from '@core/tables/declareSections';
import { makeExtension } from '@core/tables/extensionTable';
import type { JsExtension } from '../JsExtension';
import { icon, sections } from './editor/instructions';

/** All of them are in every game that uses the extension, in this order. */
const includeFiles = [
  'A_solana.min',
  'blockchaintools',
  'blockchainswap',
  'blockchainswappanel',
  'blockchainwalletbutton',
  'blockchaineconomy',
  'blockchainplay',
].map((name) => `Extensions/Blockchain/${name}`);

export const createExtension: JsExtension['createExtension'] = (translate, vn) => {
  const extension = makeExtension(vn, translate, {
    name: 'Blockchain',
    fullName: 'Blockchain',
    description:
      "Connect the player's wallet, read balances on the game's network and let players swap the game's token. Works in 2D and 3D games.",
    shortDescription: "Connect the player's wallet, read balances, swap the game's token.",
    author: 'Game Engine',
    license: 'MIT',
    category: 'Third-party',
    groupIcon: icon,
  });
  extension
    .registerProperty('Network')
    .setType('choice')
    .setValue('solana-devnet')
    .addChoice('solana-devnet', 'Solana Devnet')
    .addChoice('solana', 'Solana (mainnet)')
    .setLabel(translate('Network'))
    .setDescription(
      translate(
        'The network your game uses. Start on a testnet. On Solana (mainnet) the game can read balances; it sends transactions only when "Allow mainnet transactions" is on and the platform allows them.',
      ),
    );
  extension
    .registerProperty('MainnetWritesEnabled')
    .setType('boolean')
    .setValue('false')
    .setLabel(translate('Allow mainnet transactions'))
    .setDescription(
      translate(
        'Off by default. While it is off, the game never asks a player to send a transaction on a mainnet. The platform can also pause transactions for everyone.',
      ),
    );
  const texts = {
    GameId: [
      'Game ID on the platform',
      "With it the game reads its chain settings (network, token, shop, rewards) from the platform when it starts, so later changes don't need a new export.",
    ],
    ApiUrl: ['Platform API address (optional)', 'Leave empty to use the platform this editor belongs to.'],
    RpcUrl: [
      'Custom RPC URL (optional)',
      "An https RPC address to use before the network's own one. Leave empty in most cases. Never paste an address with a private key in it: everyone who plays the game can read it.",
    ],
  };
  for (const [name, [label = '', description = '']] of Object.entries(texts))
    extension
      .registerProperty(name)
      .setType('string')
      .setLabel(translate(label))
      .setDescription(translate(description));
  declareSections(extension, vn, translate, sections, { includeFiles });
  return extension;
};

export const runExtensionSanityTests: JsExtension['runExtensionSanityTests'] = () => [];
