import type { ParameterMetadataContainer } from './ParameterMetadataContainer';

export class ParameterMetadataTools {
  /** The object that a behavior, a variable, an effect, an animation... belongs to: the last one before it; or -1. */
  static getObjectParameterIndexFor(
    { parameters }: Pick<ParameterMetadataContainer, 'parameters'>,
    index: number,
  ): number {
    return parameters.findLastIndex(({ valueType }, candidate) => candidate < index && valueType.isObject());
  }
}
