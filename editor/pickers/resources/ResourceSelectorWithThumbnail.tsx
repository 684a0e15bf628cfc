import { Row } from '@ui/layout/Row';
import { useWindowSize } from '@ui/window/useWindowSize';
import { ResourceSelector, type ResourceSelectorProps } from './ResourceSelector';
import { ResourceThumbnail, resourceKindsWithThumbnail } from './ResourceThumbnail';

type Props = Omit<ResourceSelectorProps, 'initialResourceName' | 'fullWidth'> & { resourceName: string };

export function ResourceSelectorWithThumbnail({ resourceName, ...props }: Props) {
  const { isMobile } = useWindowSize();
  const { project, resourceKind } = props;
  return (
    <Row noMargin expand alignItems={isMobile ? 'center' : 'flex-end'}>
      {resourceKindsWithThumbnail.includes(resourceKind) && (
        <div style={{ marginRight: 8, flexShrink: 0 }}>
          <ResourceThumbnail project={project} resourceName={resourceName} resourceKind={resourceKind} />
        </div>
      )}
      <ResourceSelector {...props} initialResourceName={resourceName} fullWidth />
    </Row>
  );
}
