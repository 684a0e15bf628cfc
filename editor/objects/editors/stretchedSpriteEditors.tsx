/** The editors of the objects that repeat or stretch one image over their size. */
import type { PanelSpriteObject, TiledSpriteObject } from '@core/library';
import { ResourceSelectorWithThumbnail } from '@editor/pickers/resources/ResourceSelectorWithThumbnail';
import { t } from '@foundation/i18n';
import { Checkbox } from '@ui/fields/Checkbox';
import { ColumnStack } from '@ui/layout/ColumnStack';
import { ResponsiveRowStack } from '@ui/layout/ResponsiveRowStack';
import type { ReactNode } from 'react';
import type { ObjectEditorProps } from './ObjectEditorProps';
import { NumberField, useConfigurationEdit } from './valueFields';

/**
 * Renders the part both sprite kinds share: the name field if the host supplies one, the image
 * selector, the caller's children, then the default width and height. The values are read from the
 * configuration at each render and no copy is kept in state, so the configuration stays the one
 * source of what the fields show.
 */
function ImageAndSizeEditor(
  props: ObjectEditorProps<TiledSpriteObject | PanelSpriteObject> & { children?: ReactNode },
) {
  const { objectConfiguration: configuration } = props;
  // The setters change the configuration in place, which React can't notice, so each one runs
  // inside `edit`, which reports the change and forces a render. The number fields here don't
  // allow decimals: 12.7 is stored as 12, and a text that is not a number as 0.
  const edit = useConfigurationEdit(props);
  return (
    <ColumnStack noMargin>
      {props.renderObjectNameField?.()}
      <ResourceSelectorWithThumbnail
        project={props.project}
        projectScopedContainersAccessor={props.projectScopedContainersAccessor}
        resourceKind="image"
        floatingLabelText={t('Select an image')}
        resourceName={configuration.getTexture()}
        defaultNewResourceName={props.objectName}
        onChange={(name) => edit(() => configuration.setTexture(name))}
      />
      {props.children}
      <ResponsiveRowStack noMargin>
        <NumberField
          commitOnBlur
          label={t('Default width (in pixels)')}
          value={configuration.getWidth()}
          onChange={(value) => edit(() => configuration.setWidth(value))}
        />
        <NumberField
          commitOnBlur
          label={t('Default height (in pixels)')}
          value={configuration.getHeight()}
          onChange={(value) => edit(() => configuration.setHeight(value))}
        />
      </ResponsiveRowStack>
    </ColumnStack>
  );
}

/**
 * A tiled sprite has no settings beyond the shared ones, so it passes no children.
 */
export function TiledSpriteEditor(props: ObjectEditorProps<TiledSpriteObject>) {
  return <ImageAndSizeEditor {...props} />;
}

/**
 * Adds the tiling checkbox and the four margins as children, which places them between the image
 * selector and the default size.
 */
export function PanelSpriteEditor(props: ObjectEditorProps<PanelSpriteObject>) {
  const { objectConfiguration: configuration } = props;
  // The checkbox and the margins are read in this component, and their elements are handed down
  // ready made. A change to them must therefore render this component again; the `edit` inside
  // `ImageAndSizeEditor` would render that one alone and leave the old values on show.
  const edit = useConfigurationEdit(props);
  return (
    <ImageAndSizeEditor {...props}>
      <ColumnStack noMargin>
        <Checkbox
          label={t('Repeat borders and center textures (instead of stretching them)')}
          checked={configuration.isTiled()}
          onCheck={(_event, checked) => edit(() => configuration.setTiled(checked))}
        />
        <ResponsiveRowStack noMargin>
          <NumberField
            commitOnBlur
            label={t('Top margin')}
            value={configuration.getTopMargin()}
            onChange={(value) => edit(() => configuration.setTopMargin(value))}
          />
          <NumberField
            commitOnBlur
            label={t('Bottom margin')}
            value={configuration.getBottomMargin()}
            onChange={(value) => edit(() => configuration.setBottomMargin(value))}
          />
        </ResponsiveRowStack>
        <ResponsiveRowStack noMargin>
          <NumberField
            commitOnBlur
            label={t('Left margin')}
            value={configuration.getLeftMargin()}
            onChange={(value) => edit(() => configuration.setLeftMargin(value))}
          />
          <NumberField
            commitOnBlur
            label={t('Right margin')}
            value={configuration.getRightMargin()}
            onChange={(value) => edit(() => configuration.setRightMargin(value))}
          />
        </ResponsiveRowStack>
      </ColumnStack>
    </ImageAndSizeEditor>
  );
}
