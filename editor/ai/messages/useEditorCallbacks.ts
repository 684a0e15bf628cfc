/*
 * Maps the workbench's navigation onto the callbacks that rendered calls take. The memo ties their
 * identity to the navigation object, so rows that depend on them change only with it.
 */
import type { EditorCallbacks } from '@editor/editor-functions/model/EditorFunction';
import { useNavigation } from '@editor/workbench/useNavigation';
import { useMemo } from 'react';

/** Where the links in the rows of calls lead. */
export function useEditorCallbacks(): EditorCallbacks {
  const navigation = useNavigation();
  return useMemo(
    () => ({
      onOpenLayout: navigation.onOpenLayout,
      onOpenExternalLayout: navigation.onOpenExternalLayout,
      onOpenEventsFunctionsExtension: (name, { functionName, behaviorName, objectName }) =>
        navigation.onOpenEventsFunctionsExtension(name, functionName, behaviorName, objectName),
      onOpenCustomObjectEditor: navigation.onOpenEventBasedObjectVariantEditor,
      // Rows of calls create no project: whoever awaits this gets nulls.
      onCreateProject: async () => ({ exampleSlug: null, createdProject: null }),
    }),
    [navigation],
  );
}
