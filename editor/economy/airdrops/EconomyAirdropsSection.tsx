/*
 * Lists a few airdrops of the game and opens the dialog that gives a new one. The list has its own
 * load, apart from the economy in `game`, so both are refreshed when the dialog reports a sent
 * airdrop.
 */
import { useLoaded } from '@foundation/hooks/useLoaded';
import { t } from '@foundation/i18n';
import { RaisedButton } from '@ui/buttons/RaisedButton';
import { Text } from '@ui/text/Text';
import { useState } from 'react';
import type { CreatorEconomy } from '../CreatorEconomy';
import { describeAirdrop } from '../economyTexts';
import { PanelSection } from '../PanelSection';
import { EconomyAirdropDialog } from './EconomyAirdropDialog';

const shownAirdrops = 5;

export function EconomyAirdropsSection({ game }: { game: CreatorEconomy }) {
  const { api, gameId, economy, isBusy, call, reload } = game;
  const [isOpen, setIsOpen] = useState(false);

  // Goes through `call` for the token, and `call` is a dependency because it changes with the
  // session.
  const { value, refresh } = useLoaded(
    () => call((token) => api.listAirdrops(token, gameId)),
    [api, gameId, call],
  );
  // Empty while nothing has been loaded, which simply hides the list.
  const airdrops = value?.airdrops ?? [];

  return (
    <PanelSection title={t('Airdrops')}>
      <Text noMargin>
        {t(
          'Give some of a value to many players at once: a list of wallets, the top of a leaderboard, everyone who has played, or the players who hold your token.',
        )}
      </Text>
      {airdrops.length > 0 && (
        <div id="economy-airdrops">
          {airdrops.slice(0, shownAirdrops).map((airdrop) => (
            <Text noMargin key={airdrop.id}>
              {describeAirdrop(airdrop)}
            </Text>
          ))}
        </div>
      )}
      <div>
        <RaisedButton
          id="economy-add-airdrop"
          label={t('Give to many players')}
          disabled={isBusy || economy.values.length === 0}
          onClick={() => setIsOpen(true)}
        />
      </div>
      {isOpen && (
        <EconomyAirdropDialog
          game={game}
          onSent={() => {
            // Neither refresh is awaited: the dialog stays open and shows its own outcome
            // meanwhile.
            void refresh();
            void reload();
          }}
          onClose={() => setIsOpen(false)}
        />
      )}
    </PanelSection>
  );
}
