import type { AiConfigurationPreset, AiSettings } from '@editor/services/generation';
import type { Limits } from '@editor/services/usage';

/** The presets for a kind of request. Of those without an account, only the default ones can be chosen. */
export const getAiConfigurationPresetsWithAvailability = (
  aiSettings: AiSettings | null,
  limits: Limits | null,
  mode: string,
): AiConfigurationPreset[] =>
  (aiSettings?.aiRequest.presets ?? [])
    .filter((preset) => preset.mode === mode)
    .map((preset) => {
      const available = limits?.capabilities.ai.availablePresets.find(
        (entry) => entry.id === preset.id && entry.mode === mode,
      );
      return { ...preset, disabled: limits ? (available?.disabled ?? preset.disabled) : !preset.isDefault };
    });

/** The one that the user has chosen if it can be used, else the default one, else any. */
export function choosePreset(
  presets: readonly AiConfigurationPreset[],
  chosenId: string | null,
): AiConfigurationPreset | undefined {
  const usable = presets.filter(({ disabled }) => !disabled);
  return usable.find(({ id }) => id === chosenId) ?? usable.find(({ isDefault }) => isDefault) ?? usable[0];
}
