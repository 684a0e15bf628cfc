import { EventsScope } from '@core/events/EventsScope';
import { type EventsVisitor, walkEvents } from '@core/events/walkEvents';
import { InstructionValidator } from '@core/expressions/instructions/InstructionValidator';
import { JsPlatform } from '@core/metadata/JsPlatform';
import { MetadataProvider } from '@core/metadata/MetadataProvider';
import type { Project } from '@core/model/project/Project';

/** Says what an editor would underline in the events of a game. */
export function findMistakes(project: Project): string[] {
  const mistakes = new Set<string>();
  const platform = JsPlatform.get();
  for (const layout of project.layouts) {
    const scope = new EventsScope({ project, layout });
    const visitor: EventsVisitor = {
      event: (event) => {
        const linked = 'target' in event && project.externalEvents.find(({ name }) => name === event.target);
        if (linked) walkEvents(linked.events, scope, visitor);
      },
      instruction: (instruction, isCondition, { containers }) => {
        const metadata = isCondition
          ? MetadataProvider.getConditionMetadata(platform, instruction.type)
          : MetadataProvider.getActionMetadata(platform, instruction.type);
        if (MetadataProvider.isBadInstructionMetadata(metadata))
          mistakes.add(`${layout.name}: there is no "${instruction.type}".`);
        instruction.parameters.forEach((text, index) => {
          if (!InstructionValidator.isParameterValid(platform, containers, instruction, metadata, index))
            mistakes.add(`${layout.name}: "${text}" can't stand in "${instruction.type}".`);
        });
      },
    };
    walkEvents(layout.events, scope, visitor);
  }
  return [...mistakes];
}
