import { useLoaded } from '@foundation/hooks/useLoaded';
import { t } from '@foundation/i18n';
import { isDesktop } from '@foundation/optionalRequire';
import { ProductConfig } from '@foundation/ProductConfig';
import { isWindows } from '@foundation/window/platform';
import { FlatButton } from '@ui/buttons/FlatButton';
import { RowStack } from '@ui/layout/RowStack';
import { useDismissal } from '@ui/status/useDismissal';
import { Text } from '@ui/text/Text';
import { useState } from 'react';
import { type GraphicsRenderingKind, getGraphicsRenderingKind } from './getGraphicsRenderingKind';
import { NoticeChip } from './NoticeChip';

const noticeId = 'slow-graphics-rendering';
const { productName } = ProductConfig;

/** What is the matter, and what can be done about it. */
const explanations: Record<GraphicsRenderingKind, () => [string, string]> = {
  'software-rendering': () => [
    t(
      'Graphics acceleration is unavailable: the scene is drawn by the processor instead of the graphics card, which is a lot slower and keeps the processor busy.',
    ),
    isDesktop
      ? t('Updating the drivers of your graphics card, then restarting your computer, can solve this.')
      : t(
          'Check that graphics acceleration is enabled in the settings of your browser (in Chrome: "Use graphics acceleration when available"), then restart it. Updating the drivers of your graphics card can also solve this.',
        ),
  ],
  'integrated-graphics-card': () => [
    t(
      '{productName} is using the graphics card integrated in the processor, while a more powerful one is installed on this computer.',
      { productName },
    ),
    isWindows()
      ? t(
          'In the Windows settings (System > Display > Graphics), choose "High performance" for {productName}, then restart {productName}.',
          { productName },
        )
      : t(
          'In the settings of your system or of your graphics card, choose the high performance graphics card for {productName}, then restart {productName}.',
          { productName },
        ),
  ],
};

/** Explains slow rendering on a computer that could do better. */
export function SlowGraphicsRenderingIndicator() {
  const [isHidden, hide] = useDismissal(noticeId);
  const { value: kind } = useLoaded(getGraphicsRenderingKind, []);
  const [isDismissed, setIsDismissed] = useState(false);

  if (!kind || isDismissed || isHidden) return null;
  const [problem, solution] = explanations[kind]();
  return (
    <NoticeChip
      label={t('Slow graphics')}
      title={t('The graphics card is not used at its best')}
      renderContent={(close) => (
        <>
          <Text noMargin>{problem}</Text>
          <Text noMargin>{solution}</Text>
          <RowStack noMargin justifyContent="flex-end">
            <FlatButton
              label={t("Don't show again")}
              onClick={() => {
                close();
                hide();
              }}
            />
            <FlatButton primary label={t('Dismiss')} onClick={() => setIsDismissed(true)} />
          </RowStack>
        </>
      )}
    />
  );
}
