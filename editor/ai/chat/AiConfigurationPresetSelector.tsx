/*
 * Renders the button that shows an AI preset's reasoning level, and the radio menu that switches
 * it. The AI settings come from the chats store and the limits from the signed-in user; together
 * they give the list of presets with their availability. One preset is picked from that list for
 * the icon, the label and the checked entry. The component keeps no choice of its own: a click
 * only reports an id to the parent, which passes it back as a prop.
 */
import { useAuthenticatedUser } from '@editor/account/AuthenticatedUserContext';
import type { AiConfigurationPreset } from '@editor/services/generation';
import { i18n, t } from '@foundation/i18n';
import { selectLocalizedText } from '@foundation/text/selectLocalizedText';
import { TextButton } from '@ui/buttons/TextButton';
import { outlineIcon } from '@ui/icons/outlineIcon';
import { ElementWithContextMenu } from '@ui/menus/ElementWithContextMenu';
import { Signal, SignalHigh, SignalLow, SignalMedium } from 'lucide-react';
import { useEffect, useMemo } from 'react';
import { useAiChats, useAiChatsState } from '../AiChats';
import { choosePreset, getAiConfigurationPresetsWithAvailability } from '../model/presets';
import { loadAiSettings } from '../operations/aiRequestStorage';

/** From the least to the most. */
const levelIcons = [SignalLow, SignalMedium, SignalHigh, Signal].map(outlineIcon);

/**
 * An empty or missing reasoning level text falls through to the preset's name, because of ||
 * rather than ??.
 */
const getLabel = ({ reasoningLevelByLocale, nameByLocale }: AiConfigurationPreset): string =>
  selectLocalizedText(i18n, reasoningLevelByLocale) || selectLocalizedText(i18n, nameByLocale);

interface AiConfigurationPresetSelectorProps {
  presetId: string | null;
  onChange?: (presetId: string) => void;
  disabled: boolean;
}

/** How much the AI thinks. Without a choice, it is the service's default. */
export function AiConfigurationPresetSelector({
  presetId,
  onChange,
  disabled,
}: AiConfigurationPresetSelectorProps) {
  const chats = useAiChats();
  const aiSettings = useAiChatsState((state) => state.aiSettings);
  const limits = useAuthenticatedUser((user) => user.limits);
  // The void matters: React would take a returned promise for a cleanup function.
  useEffect(() => void loadAiSettings(chats), [chats]);
  const presets = useMemo(
    () => getAiConfigurationPresetsWithAvailability(aiSettings, limits, 'orchestrator'),
    [aiSettings, limits],
  );
  // Has to be an element of presets, not a copy, since the menu finds the checked entry by
  // identity.
  const chosen = choosePreset(presets, presetId);
  if (!chosen) return null;
  // Level 2 gives SignalHigh; a missing level, or one past the end such as 4, gives SignalLow.
  const LevelIcon = levelIcons[chosen.reasoningLevel ?? 0] ?? levelIcons[0]!;
  return (
    <ElementWithContextMenu
      element={
        <TextButton
          disabled={disabled}
          title={t('Reasoning level')}
          icon={<LevelIcon style={{ fontSize: 16 }} />}
          label={getLabel(chosen)}
        />
      }
      buildMenuTemplate={() => [
        { label: t('Reasoning level:'), enabled: false },
        ...presets.map((preset) => ({
          label: getLabel(preset),
          type: 'radio' as const,
          checked: preset === chosen,
          enabled: !preset.disabled,
          // Without onChange a click does nothing.
          click: () => onChange?.(preset.id),
        })),
      ]}
    />
  );
}
