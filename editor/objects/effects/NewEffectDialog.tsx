import type { EffectsContainer, Project } from '@core/library';
import { CatalogueBar } from '@editor/stores/extensions/TypeCatalogue';
import { TypeListItem } from '@editor/stores/extensions/TypeListItem';
import { msg, t } from '@foundation/i18n';
import { FlatButton } from '@ui/buttons/FlatButton';
import { HelpButton } from '@ui/buttons/HelpButton';
import { Dialog } from '@ui/dialogs/Dialog';
import { ErrorBoundary } from '@ui/errors/ErrorBoundary';
import { SelectField } from '@ui/fields/SelectField';
import { SelectOption } from '@ui/fields/SelectOption';
import { ColumnStack } from '@ui/layout/ColumnStack';
import { ScrollView } from '@ui/layout/ScrollView';
import { SearchBar } from '@ui/search/SearchBar';
import { CenteredEmptyMessage } from '@ui/status/EmptyMessage';
import { useMemo, useState } from 'react';
import {
  type EffectTarget,
  type EnumeratedEffectMetadata,
  effectsHelpPagePaths,
  enumerateEffectsMetadata,
  getEffects,
  isEffectAllowedForTarget,
  worksInDimension,
} from './effectsCatalogue';

interface NewEffectDialogProps {
  project: Project;
  effectsContainer: EffectsContainer;
  target: EffectTarget;
  layerRenderingType: string;
  onClose(): void;
  /** The host closes the dialog and adds the effect. */
  onChooseEffectType(type: string): void;
}

export const NewEffectDialog = (props: NewEffectDialogProps) => (
  <ErrorBoundary
    componentTitle={t('New effect dialog')}
    scope="new-effect-dialog"
    onClose={props.onClose}
    showOnTop
  >
    <Dialog
      open
      id="new-effect-dialog"
      title={t('Add an effect')}
      fullHeight
      flexBody
      onRequestClose={props.onClose}
      actions={[<FlatButton key="close" id="close-button" label={t('Close')} onClick={props.onClose} />]}
      secondaryActions={[<HelpButton key="help" helpPagePath={effectsHelpPagePaths[props.target]} />]}
    >
      <EffectTypeChooser {...props} />
    </Dialog>
  </ErrorBoundary>
);

function EffectTypeChooser({ project, target, layerRenderingType, ...props }: NewEffectDialogProps) {
  const [searchText, setSearchText] = useState('');
  const [dimension, setDimension] = useState('');
  const allowed = useMemo(
    () =>
      enumerateEffectsMetadata(project).filter((each) =>
        isEffectAllowedForTarget(each, target, layerRenderingType),
      ),
    [project, target, layerRenderingType],
  );
  const hasBothDimensions =
    allowed.some((each) => each.isMarkedAsOnlyWorkingFor2D) &&
    allowed.some((each) => each.isMarkedAsOnlyWorkingFor3D);
  const query = searchText.trim().toLowerCase();
  const shown = allowed.filter(
    (each) =>
      worksInDimension(each, dimension) &&
      [each.fullName, each.description, each.type].some((text) => text.toLowerCase().includes(query)),
  );
  const addedTypes = getEffects(props.effectsContainer).map((effect) => effect.getEffectType());
  const getChips = (each: EnumeratedEffectMetadata) =>
    [
      hasBothDimensions && each.isMarkedAsOnlyWorkingFor2D && t('2D'),
      hasBothDimensions && each.isMarkedAsOnlyWorkingFor3D && t('3D'),
      addedTypes.includes(each.type) && t('Already added'),
    ].flatMap((label) => (label ? [{ label }] : []));

  return (
    <ColumnStack expand noMargin useFullHeight>
      <CatalogueBar
        filter={
          hasBothDimensions && (
            <SelectField
              value={dimension}
              fullWidth
              onChange={(_event, _index, value) => setDimension(value)}
            >
              <SelectOption value="" label={msg('All categories')} />
              <SelectOption value="2d" label={msg('2D')} />
              <SelectOption value="3d" label={msg('3D')} />
            </SelectField>
          )
        }
      >
        <SearchBar
          id="effect-type-search-bar"
          value={searchText}
          noDebounce
          autoFocus="desktop"
          placeholder={msg('Search effects')}
          onChange={setSearchText}
          onRequestSearch={() => {
            if (shown.length === 1) props.onChooseEffectType(shown[0]!.type);
          }}
        />
      </CatalogueBar>
      {shown.length === 0 ? (
        <CenteredEmptyMessage>{t('No effect found for your search.')}</CenteredEmptyMessage>
      ) : (
        <ScrollView>
          {shown.map((each) => (
            <TypeListItem
              key={each.type}
              kind="effect"
              type={each.type}
              fullName={each.fullName}
              description={each.description}
              chips={getChips(each)}
              onChoose={() => props.onChooseEffectType(each.type)}
            />
          ))}
        </ScrollView>
      )}
    </ColumnStack>
  );
}
