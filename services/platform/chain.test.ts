/*
 * Checks the rules of the local chain through its JSON-RPC entry, as a wallet would use it. Each
 * test opens a fresh chain on which Ada has 10 units of the native coin, sends signed
 * transactions, and compares the balances or the error texts. The wallets and the pool's address
 * are shared by the tests, but no balance is.
 */
import { TestWallet } from '@editor/platform/testing/TestWallet';
import { expect, test } from 'vitest';
import { answerRpc, credit, getBalance, makeChain, platformSigner } from './chain';
import { nativeCoin, type Operation, prepareTransaction } from './transactions';

const [ada, ben] = [new TestWallet(), new TestWallet()];
const pool = new TestWallet().address;

function open() {
  const chain = makeChain();
  credit(chain, ada.address, 10n);
  // A given `transaction` is signed as it is, and `operations` is then ignored. The default calls
  // `prepare` at the time of the call, so it may be declared further down.
  const send = (signer: TestWallet, operations: Operation[], transaction = prepare(signer, operations)) =>
    answerRpc(chain, {
      method: 'sendTransaction',
      params: [Buffer.from(signer.signTransaction(transaction)).toString('base64')],
    }) as { result?: string; error?: { message: string } };
  const prepare = (signer: TestWallet, operations: Operation[]) =>
    Buffer.from(prepareTransaction({ signers: [signer.address], memo: 'Test', operations }), 'base64');
  return { chain, send, prepare };
}
const pay = (from: TestWallet, to: string, amount: string): Operation => ({
  do: 'transfer',
  token: nativeCoin,
  from: from.address,
  to,
  amount,
});

test('only what was signed by whoever pays moves anything, once, and all of it or nothing', () => {
  const { chain, send, prepare } = open();
  const transaction = prepare(ada, [pay(ada, ben.address, '4')]);
  const unsigned = answerRpc(chain, { method: 'sendTransaction', params: [transaction.toString('base64')] });
  expect(unsigned).toMatchObject({ error: { message: 'Transaction signature verification failure.' } });

  expect(send(ada, [], transaction).error).toBeUndefined();
  // The same bytes once more: the balance must stay at 4.
  send(ada, [], transaction);
  expect(getBalance(chain, ben.address)).toBe(4n);
  // Ben signs a transfer out of Ada's wallet, which needs her signature.
  expect(send(ben, [pay(ada, ben.address, '1')]).error?.message).toMatch('has not signed');
  // Ada has 6 left. The first 5 would go through and the second finds 1, so the first is undone
  // too.
  const tooMuch = send(ada, [pay(ada, ben.address, '5'), pay(ada, ben.address, '5')]);
  expect(tooMuch.error?.message).toMatch('Insufficient funds.');
  expect([ada, ben].map(({ address }) => getBalance(chain, address))).toEqual([6n, 4n]);
});

test('a pool obeys its creator, and pays with the signature of the platform', () => {
  const { chain, send } = open();
  const shares = { creatorBps: 7000, poolBps: 2000, burnBps: 500 };
  // The operations run in this order: the limit needs the pool that the first one makes.
  send(ada, [
    { do: 'create pool', pool, gameId: 'game', creator: ada.address, ...shares },
    pay(ada, pool, '9'),
    { do: 'limit', pool, token: nativeCoin, amount: '5' },
  ]);
  const payOut: Operation = {
    do: 'pay out',
    pool,
    token: nativeCoin,
    amount: '5',
    to: ben.address,
    voucher: 'one',
  };
  expect(send(ben, [payOut]).error?.message).toMatch('has not signed');
  // Now the platform signs as well, which the attempt before lacked.
  const signers = [ben.address, platformSigner.address];
  const claim = () =>
    Buffer.from(
      prepareTransaction({ signers, memo: 'Withdraw', operations: [payOut] }, [platformSigner]),
      'base64',
    );
  expect(send(ben, [], claim()).error).toBeUndefined();
  // This claim is prepared anew, and the expected message is the one for a used voucher, not the
  // one for a repeated transaction.
  expect(send(ben, [], claim()).error?.message).toMatch('This was paid already.');
  // The pool had 9 and paid 5 once.
  expect([pool, ben.address].map((owner) => getBalance(chain, owner))).toEqual([4n, 5n]);
});
