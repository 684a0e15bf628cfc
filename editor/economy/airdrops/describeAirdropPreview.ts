/*
 * Puts a preview answer into the sentences the creator reads before giving: who gets how much,
 * what it costs, and a warning when withdrawals may not be covered. Amounts in tokens need a
 * matching asset, so without one the cost is told without a number.
 */
import type { AirdropPreview } from '@editor/platform/economyRecords';
import { shortenAddress } from '@editor/platform/platformNames';
import { t } from '@foundation/i18n';
import { formatWholeNumber } from '../amounts';
import { type EconomyAsset, findAsset, formatAssetUnits } from '../economyTexts';
import { valueNameInText } from '../nameKeys';

/** What the creator reads before anything is given. */
export function describeAirdropPreview(preview: AirdropPreview, assets: readonly EconomyAsset[]) {
  const { currency, amount, recipients, total, sample, payout } = preview;
  // `recipients` picks the plural form, while `count` is the same number as text with grouped
  // digits.
  const values = {
    recipients,
    count: formatWholeNumber(recipients),
    amount: formatWholeNumber(amount),
    name: valueNameInText(currency),
    total: formatWholeNumber(total),
  };
  const line = t(
    '{recipients, plural, one {{count} player gets {amount} {name}} other {{count} players get {amount} {name} each}}: {total} in all.',
    values,
  );
  const shown = sample.map(shortenAddress).join(', ');
  // With 12 recipients and a sample of 5, the text ends in "and 7 more".
  const others = recipients - sample.length;
  const who =
    others > 0 ? t('{shown} and {others} more', { shown, others: formatWholeNumber(others) }) : shown;

  if (!payout) return { line, who, cost: t('It stays in the game: nothing is paid for it.'), warning: '' };
  const asset = findAsset(assets, payout.token);
  if (!asset) return { line, who, cost: t('Players can withdraw it from your reward pool.'), warning: '' };
  const cost = t('Players can withdraw it: it is worth {worth} from your reward pool.', {
    worth: formatAssetUnits(payout.units, asset),
  });
  const getWarning = () => {
    if (!payout.pool)
      return t(
        'This game has no reward pool yet: players get it in the game, but cannot withdraw it until there is a pool with funds.',
      );
    // Null or undefined means unknown, not uncovered. This has to come before the check below,
    // where `!payout.covered` would be true for them as well.
    if (payout.covered == null)
      return t('The pool could not be read right now, so it is not known whether it holds this much.');
    // The warning names the balance, so it needs one.
    return !payout.covered && payout.poolBalance
      ? t(
          'Your pool holds {balance} now: less than this is worth. Players can withdraw only while the pool has funds.',
          { balance: formatAssetUnits(payout.poolBalance, asset) },
        )
      : '';
  };
  return { line, who, cost, warning: getWarning() };
}
