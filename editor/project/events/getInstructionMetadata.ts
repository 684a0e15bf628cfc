import type { InstructionMetadata } from '@core/library';

/** An unknown type returns the "bad" metadata (`vn.MetadataProvider.isBadInstructionMetadata`). */
export const getInstructionMetadata = (type: string, isCondition: boolean): InstructionMetadata =>
  vn.MetadataProvider.getInstructionMetadata(vn.JsPlatform.get(), type, isCondition);
