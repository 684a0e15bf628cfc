// @vitest-environment happy-dom
import { listWallets } from '@runtime/wallets/wallets';
import { expect, test } from 'vitest';
import { hideWallets } from './hideWallets';

test('a game finds no wallet, neither one that is there already nor one that comes later', () => {
  const wallet = {
    name: 'Test Wallet',
    version: '1.0.0',
    accounts: [],
    chains: ['solana:devnet'],
    features: { 'standard:connect': { connect() {} }, 'solana:signMessage': {} },
  };
  const register = ({ register: add }: { register(wallet: object): void }) => add(wallet);
  const answer = (event: Event) => register((event as CustomEvent).detail);
  const offer = () => dispatchEvent(new CustomEvent('wallet-standard:register-wallet', { detail: register }));
  addEventListener('wallet-standard:app-ready', answer);
  Object.assign(window, { phantom: { solana: { connect() {}, signMessage() {} } } });

  hideWallets();
  expect(listWallets()).toEqual([]);
  offer();
  Reflect.set(window, 'solflare', { connect() {}, signMessage() {} });
  let isHeard = false;
  addEventListener('wallet-standard:register-wallet', () => (isHeard = true), true);
  offer();
  expect([listWallets(), isHeard]).toEqual([[], false]);
});
