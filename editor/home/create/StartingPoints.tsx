/*
 * Offers ways to begin a first game: the bundled templates, a few shared examples and a blank 2D
 * game. The templates and examples sit in one grid, and each of them spans two of its rows so that
 * cards and buttons line up. Choosing an example or the blank game goes through the same callback
 * of the project files, while the button at the top opens the dialog for a new project.
 */
import { bundledTemplates, getBlankBundledExampleShortHeader } from '@editor/storage/bundledTemplates';
import { useProjectFiles } from '@editor/workbench/useProjectFiles';
import { t } from '@foundation/i18n';
import { FlatButton } from '@ui/buttons/FlatButton';
import { CardGrid } from '@ui/cards/CardGrid';
import { SectionRow } from '@ui/layout/SectionContainer';
import { Text } from '@ui/text/Text';
import { useWindowSize } from '@ui/window/useWindowSize';
import { ExampleCards } from './ExampleCards';
import { StarterTemplateCard } from './StarterTemplateCard';

/** For whoever has no game yet. */
export function StartingPoints({ disabled }: { disabled: boolean }) {
  const { onOpenNewProjectSetupDialog, onSelectExampleShortHeader } = useProjectFiles();
  // Only shortens the label, so that the heading and the button fit in one line on a narrow
  // screen.
  const { isMobile } = useWindowSize();
  return (
    <SectionRow>
      <div style={{ display: 'flex', alignItems: 'center', justifyContent: 'space-between' }}>
        <Text size="section-title">{t('Start from a template')}</Text>
        <FlatButton
          label={isMobile ? t('Browse') : t('Browse all templates')}
          disabled={disabled}
          onClick={onOpenNewProjectSetupDialog}
        />
      </div>
      <CardGrid>
        {bundledTemplates.map((template) => (
          <StarterTemplateCard key={template.slug} template={template} />
        ))}
        <ExampleCards disabled={disabled} />
      </CardGrid>
      <span style={{ marginTop: 16 }}>
        <FlatButton
          id="start-blank-2d"
          label={t('Start from a blank 2D game')}
          disabled={disabled}
          onClick={() => onSelectExampleShortHeader(getBlankBundledExampleShortHeader())}
        />
      </span>
    </SectionRow>
  );
}
