import { listGamesToRemix, useExamples } from '@editor/storage/exampleLibrary';
import { ExampleTile } from '@editor/stores/gameTemplates/ExampleTile';
import { useProjectFiles } from '@editor/workbench/useProjectFiles';
import { Records } from '@ui/errors/RecordBoundary';

const shownCount = 4;

/** Some of the games that others have shared, beside the starter games. The dialog for a new game has all of them. */
export function ExampleCards({ disabled }: { disabled?: boolean }) {
  const examples = useExamples();
  const { onSelectExampleShortHeader } = useProjectFiles();
  const shown = listGamesToRemix(examples).slice(0, shownCount);
  return (
    <Records>
      {shown.map((example) => (
        // Beside the card of a starter game and the buttons below it.
        <div key={example.id} style={{ gridRow: 'span 2', alignSelf: 'start' }}>
          <ExampleTile
            id={`start-example-${example.slug}`}
            example={example}
            disabled={disabled}
            onSelect={onSelectExampleShortHeader}
          />
        </div>
      ))}
    </Records>
  );
}
