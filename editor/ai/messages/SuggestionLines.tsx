/*
 * Offers suggested next requests as buttons under a heading and hands the message of the chosen
 * one to onChoose. The button shows the short title, while the message it passes on can be a
 * different text.
 */
import type { AiRequestSuggestions } from '@editor/services/generation';
import { t } from '@foundation/i18n';
import { FlatButton } from '@ui/buttons/FlatButton';
import { Text } from '@ui/text/Text';
import { useWindowSize } from '@ui/window/useWindowSize';

interface SuggestionLinesProps {
  suggestions: AiRequestSuggestions['suggestions'];
  disabled: boolean;
  /** Puts a message into the input. Nothing is sent. */
  onChoose: (suggestedMessage: string) => void;
}

/** What the user could ask for next. */
export function SuggestionLines({ suggestions, disabled, onChoose }: SuggestionLinesProps) {
  const { isMobile } = useWindowSize();
  // This check has to stay below the hook, since React needs the same hooks in every render.
  if (suggestions.length === 0) return null;
  // Titles serve as keys, so they have to differ within one list. On mobile the buttons are
  // stacked at full width.
  return (
    <div>
      <Text size="sub-title">{t('What should I do next?')}</Text>
      <div style={{ display: 'flex', flexWrap: 'wrap', gap: 8, flexDirection: isMobile ? 'column' : 'row' }}>
        {suggestions.map(({ title, suggestedMessage }) => (
          <FlatButton
            key={title}
            color="ai"
            fullWidth={isMobile}
            label={title}
            disabled={disabled}
            onClick={() => onChoose(suggestedMessage)}
          />
        ))}
      </div>
    </div>
  );
}
