import { t } from '@foundation/i18n';
import { useStoreValue } from '@foundation/Store';
import { FlatButton } from '@ui/buttons/FlatButton';
import { Dialog } from '@ui/dialogs/Dialog';
import { ColumnStack } from '@ui/layout/ColumnStack';
import { Text } from '@ui/text/Text';
import { walletChoice } from '../wallets/walletConnector';
import { useWallets, WalletList } from './WalletList';

/** Asks which wallet to use, when a step needs one and there are several. */
export function WalletChoiceDialog() {
  const answer = useStoreValue(walletChoice, (choice) => choice.answer);
  return answer && <OpenDialog onAnswer={answer} />;
}

function OpenDialog({
  onAnswer,
}: {
  onAnswer: NonNullable<ReturnType<typeof walletChoice.getState>['answer']>;
}) {
  const wallets = useWallets();
  const choose: typeof onAnswer = (wallet) => {
    walletChoice.update({ answer: null });
    onAnswer(wallet);
  };
  return (
    <Dialog
      open
      id="wallet-choice-dialog"
      maxWidth="xs"
      title={t('Choose a wallet')}
      onRequestClose={() => choose(null)}
      actions={[<FlatButton key="cancel" label={t('Cancel')} onClick={() => choose(null)} />]}
    >
      <ColumnStack noMargin>
        <Text noMargin>{t('Which wallet should this step use?')}</Text>
        <WalletList wallets={wallets} onChoose={choose} />
      </ColumnStack>
    </Dialog>
  );
}
