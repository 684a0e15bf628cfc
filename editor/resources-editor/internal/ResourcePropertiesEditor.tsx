/*
 * Forms the properties panel for whatever is selected in the list. Nothing selected gives a hint,
 * one resource gives its preview, fields and embedded files, and several give a count with the
 * fields they share. Edits made in the fields are reported to the project's edit mechanism, which
 * tells other parts of the editor about them.
 */
import type { Project, Resource } from '@core/library';
import { edit } from '@editor/project/edits/edit';
import { PropertiesEditor } from '@editor/properties/PropertiesEditor';
import { useResourceManagementProps } from '@editor/resources/ResourceManagementContext';
import { t } from '@foundation/i18n';
import { BackgroundSurface } from '@ui/layout/BackgroundSurface';
import { ScrollView } from '@ui/layout/ScrollView';
import { CenteredEmptyMessage } from '@ui/status/EmptyMessage';
import { NoticeMessage } from '@ui/status/NoticeMessage';
import { Text } from '@ui/text/Text';
import { EmbeddedResourcesMappingTable } from './EmbeddedResourcesMappingTable';
import { makeResourcesSchema } from './makeResourcesSchema';
import { ResourcePreview } from './ResourcePreview';

interface ResourcePropertiesEditorProps {
  project: Project;
  /**
   * May be empty. With several, a change of a field applies to all of them.
   */
  resources: Resource[];
}

/** Shows and edits the selected resources. */
export function ResourcePropertiesEditor({ project, resources }: ResourcePropertiesEditorProps) {
  // Stays undefined for an empty or a multiple selection, which leaves out the preview and the
  // table of embedded files.
  const onlyResource = resources.length === 1 ? resources[0] : undefined;
  if (resources.length === 0)
    return (
      <BackgroundSurface>
        <CenteredEmptyMessage messageStyle={{ maxWidth: 420 }}>
          {t(
            'Resources are automatically added to your project whenever you add an image, a font or a video to an object or when you choose an audio file in events. Choose a resource to display its properties.',
          )}
        </CenteredEmptyMessage>
      </BackgroundSurface>
    );

  // The key is the first selected resource, so choosing another one starts with a new scroll view
  // at its top. Adding resources after the first keeps the scroll position.
  return (
    <BackgroundSurface>
      <ScrollView key={resources[0]?.ptr} autoHideScrollbar>
        <div style={{ display: 'flex', flexDirection: 'column', gap: 12, padding: 8 }}>
          {onlyResource ? (
            <ResourcePreview project={project} resource={onlyResource} />
          ) : (
            <Text>
              {t('{0} resources selected. Changes will be applied to all of them.', { 0: resources.length })}
            </Text>
          )}
          <ResourceFields project={project} resources={resources} />
          {resources.some(({ kind }) => kind === 'javascript') && (
            <NoticeMessage kind="info">
              {t(
                "JavaScript files must be imported by an extension - by choosing it the extension properties. Otherwise, it won't be loaded by the game.",
              )}
            </NoticeMessage>
          )}
          {onlyResource && <EmbeddedResourcesMappingTable resource={onlyResource} />}
        </div>
      </ScrollView>
    </BackgroundSurface>
  );
}

function ResourceFields({ project, resources }: ResourcePropertiesEditorProps) {
  // The hook is called here, ahead of the early return below, because hooks must run in the same
  // order on each render.
  const schema = makeResourcesSchema(project, resources, useResourceManagementProps());
  // An empty schema means that the selection leaves no field to show, so a message takes the place
  // of a blank form.
  if (schema.length === 0)
    return (
      <CenteredEmptyMessage>
        {t(
          'These resources are of different kinds and have no property in common. Select resources of the same kind to edit their properties together.',
        )}
      </CenteredEmptyMessage>
    );

  // Canvases reload what is made from a named resource, such as a skeleton from its atlas. Only a single one can get
  // another file, and naming thousands would be slow.
  const resourceNames = resources.length === 1 ? [resources[0]!.name] : undefined;
  // Runs after the fields have changed the resources. With one resource its name goes along; with
  // several `resourceNames` is undefined and the edit only says that resources of this project
  // changed.
  const reportEdit = () => edit({ kind: 'resources', place: { project }, resourceNames });
  return <PropertiesEditor schema={schema} instances={resources} onInstancesModified={reportEdit} />;
}
