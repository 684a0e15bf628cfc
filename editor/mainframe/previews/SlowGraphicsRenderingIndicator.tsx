import { t } from '@foundation/i18n';
import { isDesktop } from '@foundation/optionalRequire';
import { PreferencesContext } from '@foundation/preferences/PreferencesContext';
import { FlatButton } from '@ui/FlatButton';
import { RowStack } from '@ui/RowStack';
import { Text } from '@ui/Text';
import { useContext, useState } from 'react';
import { isRenderedBySoftware } from './isRenderedBySoftware';
import { NoticeChip } from './NoticeChip';

const noticeId = 'slow-graphics-rendering';

/** Tells why scenes are slow on a computer whose graphics card isn't used. */
export function SlowGraphicsRenderingIndicator() {
  const { values, showAlertMessage } = useContext(PreferencesContext);
  const [isDismissed, setIsDismissed] = useState(false);
  if (isDismissed || values.hiddenAlertMessages[noticeId] || !isRenderedBySoftware()) return null;
  return (
    <NoticeChip
      label={t('Slow graphics')}
      title={t('The graphics card is not used at its best')}
      renderContent={(close) => (
        <>
          <Text noMargin>
            {t(
              'Graphics acceleration is unavailable: the scene is drawn by the processor instead of the graphics card, which is a lot slower and keeps the processor busy.',
            )}
          </Text>
          <Text noMargin>
            {isDesktop
              ? t(
                  'Updating the drivers of your graphics card, then restarting your computer, can solve this.',
                )
              : t(
                  'Check that graphics acceleration is enabled in the settings of your browser (in Chrome: "Use graphics acceleration when available"), then restart it. Updating the drivers of your graphics card can also solve this.',
                )}
          </Text>
          <RowStack noMargin justifyContent="flex-end">
            <FlatButton
              label={t("Don't show again")}
              onClick={() => {
                close();
                showAlertMessage(noticeId, false);
              }}
            />
            <FlatButton primary label={t('Dismiss')} onClick={() => setIsDismissed(true)} />
          </RowStack>
        </>
      )}
    />
  );
}
