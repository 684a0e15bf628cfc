/*
 * Shows the user's earnings in dollars and in credits, and opens the dialog that empties them. The
 * balance comes from the signed-in user's state, and a count-up scales both figures from zero to
 * their full value. Choosing one of the two buttons stores the operation, which mounts the dialog
 * with the unscaled balance. After a cash-out the dialog asks the user context to refresh the
 * balance and the limits, and a new balance object starts the count again.
 */
import { AuthenticatedUserContext, useAuthenticatedUser } from '@editor/account/AuthenticatedUserContext';
import type { UserEarningsBalance } from '@editor/services/usage';
import { i18n, t } from '@foundation/i18n';
import Tooltip from '@mui/material/Tooltip';
import { RaisedButton } from '@ui/buttons/RaisedButton';
import { CoinIcon } from '@ui/icons/icons';
import { Text } from '@ui/text/Text';
import { useContext, useEffect, useState } from 'react';
import { DashboardWidget, type DashboardWidgetSize } from '../widgets/DashboardWidget';
import { HelpText } from '../widgets/HelpText';
import { CashOutDialog, type CashOutType } from './CashOutDialog';
import { formatUSD } from './formatUSD';

/**
 * Thirty steps in 500 ms make one tick about every 17 ms.
 */
const countUpSteps = 30;
const countUpMs = 500;

/** The part of the balance that is shown: it counts up each time that there is a new one. */
function useCountUp(balance: UserEarningsBalance | null): number {
  // The step is kept with the balance it belongs to, so that a step of an earlier balance can be
  // told apart.
  const [counted, setCounted] = useState({ balance, step: 0 });
  useEffect(() => {
    if (!balance) return;
    let step = 0;
    const timer = setInterval(() => {
      step++;
      setCounted({ balance, step });
      if (step === countUpSteps) clearInterval(timer);
    }, countUpMs / countUpSteps);
    // Stops the count when the balance is replaced halfway or the widget goes away. Otherwise the
    // old timer would go on writing its own balance into the state.
    return () => clearInterval(timer);
  }, [balance]);
  // Until the first tick for a new balance, the state still holds the old one. Returning 0 then
  // avoids a flash of the full new amount. Balances are compared by identity, so a new object with
  // equal amounts counts up too. The last step gives 30 / 30, exactly 1.
  return counted.balance === balance ? counted.step / countUpSteps : 0;
}

const rowStyle = { display: 'flex', flexWrap: 'wrap', alignItems: 'center', gap: 12 } as const;

/** What the user has earned with games, which can be paid out or turned into credits. */
export function EarningsWidget({ widgetSize }: { widgetSize: DashboardWidgetSize }) {
  const user = useContext(AuthenticatedUserContext);
  const balance = useAuthenticatedUser((state) => state.userEarningsBalance);
  // Null while no dialog is open.
  const [operation, setOperation] = useState<CashOutType | null>(null);
  const part = useCountUp(balance);
  // With 20000 thousandths, step 15 gives a part of 0.5 and so 10000, shown as 10.00.
  const milliUSDs = (balance?.amountInMilliUSDs ?? 0) * part;
  const credits = (balance?.amountInCredits ?? 0) * part;
  const minimum = balance?.minAmountToCashoutInMilliUSDs ?? 0;
  // Uses the counted amount, so the button becomes active once the count reaches the minimum. Zero
  // is excluded separately, because the minimum may be 0 or missing. Credits have no minimum:
  // their button only needs an amount above zero.
  const canCashOut = !!balance && milliUSDs > 0 && milliUSDs >= minimum;

  return (
    <DashboardWidget widgetSize={widgetSize} widgetName="earnings" title={t('Game earnings')}>
      <HelpText text="<0>Learn about revenue on the games website</0>" helpPath="/monetization" />
      <div style={{ ...rowStyle, gap: '12px 32px' }}>
        <div style={rowStyle}>
          <Text size="block-title" noMargin>
            USD {formatUSD(milliUSDs)}
          </Text>
          <Tooltip
            title={
              balance && !canCashOut
                ? t('Collect at least {0} USD to cash out your earnings', { 0: minimum / 1000 })
                : ''
            }
          >
            {/* A disabled button gets no pointer events. */}
            <span>
              <RaisedButton
                primary
                label={t('Cash out')}
                disabled={!canCashOut}
                onClick={() => setOperation('cash')}
              />
            </span>
          </Tooltip>
        </div>
        <div style={rowStyle}>
          <CoinIcon />
          <Text size="block-title" noMargin>
            {i18n.number(credits, { maximumFractionDigits: 0 })}
          </Text>
          <RaisedButton
            primary
            label={t('Credit out')}
            disabled={credits === 0}
            onClick={() => setOperation('credits')}
          />
        </div>
      </div>
      {operation && balance && (
        <CashOutDialog
          type={operation}
          balance={balance}
          onClose={() => setOperation(null)}
          onSuccess={() => user.refresh('userEarningsBalance', 'limits')}
        />
      )}
    </DashboardWidget>
  );
}
