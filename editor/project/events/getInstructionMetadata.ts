import type { InstructionMetadata } from '@core/library';

/** An unknown type returns the "bad" metadata (`vn.MetadataProvider.isBadInstructionMetadata`). */
export const getInstructionMetadata = (type: string, isCondition: boolean): InstructionMetadata =>
  isCondition
    ? vn.MetadataProvider.getConditionMetadata(vn.JsPlatform.get(), type)
    : vn.MetadataProvider.getActionMetadata(vn.JsPlatform.get(), type);
