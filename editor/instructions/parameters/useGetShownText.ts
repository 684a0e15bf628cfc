import type { GetShownText } from '@core/library';
import { usePreference } from '@foundation/preferences/usePreference';
import { instructionPreferences } from '../preferences';
import { ParameterTypeRegistry } from './ParameterTypeRegistry';

/** For searches: users look for what they read. */
export function useGetShownText(): GetShownText {
  const useAssignmentOperators = usePreference(instructionPreferences.eventsSheetUseAssignmentOperators);
  return (parameter) => ParameterTypeRegistry.getShownText(parameter, useAssignmentOperators);
}
