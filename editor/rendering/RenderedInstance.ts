import type { ObjectConfiguration } from '@core/library';
import { InstanceRenderer } from './InstanceRenderer';

/** The base of the renderers that draw in 2D only. */
export class RenderedInstance<
  Configuration extends ObjectConfiguration | null = ObjectConfiguration,
> extends InstanceRenderer<Configuration> {
  isRenderedIn3D(): boolean {
    return false;
  }
}

export type RendererArguments<Configuration extends ObjectConfiguration | null = ObjectConfiguration> =
  ConstructorParameters<typeof RenderedInstance<Configuration>>;
