/*
 * Builds the error panel from a caught error: a title, advice to back up, the identifier and
 * shortened technical details. A stack that mentions ".wasm" changes the title and the kind of
 * notice. The boundary that shows this panel can't catch errors thrown in it, so its code has to
 * cope with missing or odd values.
 */
import { i18n, msg, Trans, t } from '@foundation/i18n';
import { I18nProvider } from '@lingui/react';
import Divider from '@mui/material/Divider';
import type { ReactNode } from 'react';
import { IconButton } from '../buttons/IconButton';
import { BlockingOverlay } from '../dialogs/BlockingOverlay';
import { CloseIcon, ErrorIcon } from '../icons/icons';
import { ColumnStack } from '../layout/ColumnStack';
import { Row } from '../layout/Row';
import { Spacer } from '../layout/Spacer';
import { EmptyMessage } from '../status/EmptyMessage';
import { NoticeMessage } from '../status/NoticeMessage';
import { Text } from '../text/Text';

export interface ErrorBoundaryFallbackProps {
  error: Error & { useAfterFreeContext?: unknown };
  /**
   * Missing at the first render after an error, as React passes it only to `componentDidCatch`,
   * which then updates the panel.
   */
  componentStack?: string | null;
  componentTitle: ReactNode;
  uniqueErrorId: string;
  /**
   * Without it the panel has no close button.
   */
  onClose?: () => void;
  showOnTop?: boolean;
}

const cut = (text: string, length: number) => `${text.slice(0, length)}...`;

/**
 * `JSON.stringify` throws on circular references and on BigInt values. A fixed text then stands
 * in, as an error here would replace the panel with a failure further up.
 */
function writeContext(context: unknown): string {
  try {
    return JSON.stringify(context, null, 1);
  } catch {
    return 'unknown context';
  }
}

/**
 * Stacks hold long paths without spaces, which would otherwise stretch the panel: "anywhere" lets
 * them break at any character.
 */
const detailStyle = { maxWidth: 600, overflowWrap: 'anywhere' } as const;

/** Shown in place of an area that failed to render. */
export function ErrorBoundaryFallback(props: ErrorBoundaryFallbackProps) {
  const { error, componentStack, componentTitle, uniqueErrorId, onClose, showOnTop } = props;
  // An error without a stack counts as not critical.
  const isCritical = error.stack?.includes('.wasm') ?? false;
  // The order is that of display: stack, context, component stack. Absent ones come out as
  // undefined, null or false, and the filter drops them, so that between zero and three blocks are
  // shown. Each is cut by itself, so a long stack doesn't push out the others.
  const details = [
    error.stack && cut(error.stack, 400),
    error.useAfterFreeContext !== undefined && cut(writeContext(error.useAfterFreeContext), 400),
    componentStack && cut(componentStack, 300),
  ].filter((detail) => typeof detail === 'string');

  return (
    // The boundary may be mounted above the i18n provider.
    <I18nProvider i18n={i18n}>
      <BlockingOverlay showOnTop={showOnTop} data={{ errorBoundary: 'true' }}>
        <ColumnStack noMargin>
          <Row noMargin justifyContent="space-between">
            <Row noMargin alignItems="center">
              <ErrorIcon fontSize="large" />
              <Spacer />
              <Text size="block-title">
                <Trans
                  id={
                    isCritical
                      ? 'A critical error occurred in the {componentTitle}.'
                      : 'An error occurred in the {componentTitle}.'
                  }
                  values={{ componentTitle }}
                />
              </Text>
            </Row>
            {onClose && (
              <IconButton size="small" onClick={onClose} tooltip={msg('Close')}>
                <CloseIcon />
              </IconButton>
            )}
          </Row>
          <Divider />
          <NoticeMessage kind={isCritical ? 'error' : 'warning'}>
            <Trans
              id="Please <0>backup your game file</0> and save your game to ensure that you don't lose anything. You can try to reload this panel or restart Varnoth."
              components={[<b key="backup" />]}
            />
          </NoticeMessage>
          <EmptyMessage allowSelection>
            {t('Unique Error ID for debugging: {uniqueErrorId}', { uniqueErrorId })}
          </EmptyMessage>
          {details.map((detail) => (
            <EmptyMessage key={detail} allowSelection align="left" style={detailStyle}>
              {detail}
            </EmptyMessage>
          ))}
        </ColumnStack>
      </BlockingOverlay>
    </I18nProvider>
  );
}
