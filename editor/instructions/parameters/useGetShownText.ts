import type { GetShownText } from '@core/library';
import { PreferencesContext } from '@foundation/preferences/PreferencesContext';
import { useContext } from 'react';
import { ParameterTypeRegistry } from './ParameterTypeRegistry';

/** For searches: users look for what they read. */
export function useGetShownText(): GetShownText {
  const useAssignmentOperators = useContext(PreferencesContext).values.eventsSheetUseAssignmentOperators;
  return (parameter) => ParameterTypeRegistry.getShownText(parameter, useAssignmentOperators);
}
