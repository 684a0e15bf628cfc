/** What `generate_events` asks the event generation service, and what that answers. */

export const placementRelations = [
  'append_to_end',
  'insert_before_event',
  'insert_after_event',
  'insert_as_sub_event',
  'replace_event_but_keep_existing_sub_events',
  'replace_entire_event_and_sub_events',
  'insert_actions_conditions_at_start',
  'insert_actions_conditions_at_end',
  'replace_all_actions',
  'replace_all_conditions',
  'delete',
] as const;
export type PlacementRelation = (typeof placementRelations)[number];

export interface GenerationBatch {
  eventsDescription: string;
  eventScript: string | null;
  placementRelation: PlacementRelation | '(unspecified)';
  placementTargetEventId: string | null;
  placementExpectedParentEventId: string | null;
  placementRationale: string | null;
  expectedEventSource: string | null;
  /** The source of an event that is replaced, when the request was made. */
  placementTargetEventSource: string | null;
  isEventScriptFromEdits: boolean;
}
/** The page compiles scripts itself. All else is a request to a service. */
export const isWritten = ({ eventScript, placementRelation }: GenerationBatch): boolean =>
  !!eventScript || placementRelation === 'delete';

export interface EventsGenerationBody {
  /** Where the events go, as the tools name it. */
  scope: object;
  functionName: string | null;
  sceneName: string;
  eventsDescription: string | null;
  eventBatches: GenerationBatch[] | null;
  extensionNamesList: string;
  objectsList: string;
  existingEventsJson: string | null;
  placementHint: string;
  relatedAiRequestId: string | null;
  estimatedComplexity: number | null;
}

export interface NamedType {
  name: string;
  type: string;
}

export interface MissingResource {
  resourceName: string;
  resourceKind: string;
}

/** What events need that the project lacks. */
export interface FixUps {
  undeclaredVariables: (NamedType & { requiredScope: string })[];
  /** By the name of an object or a group, like the behaviors. */
  undeclaredObjectVariables: Record<string, NamedType[]>;
  missingObjectBehaviors: Record<string, NamedType[]>;
}

export interface GeneratedChange extends Partial<FixUps> {
  operationName: string;
  /** An event id, a path or an AI-generated event id; for a deletion, several may be joined by commas. */
  operationTargetEvent?: string | null;
  /** A list of serialized events, as JSON text. */
  generatedEvents?: string | null;
  isEventsJsonValid?: boolean;
  areEventsValid?: boolean;
  diagnosticLines?: string[];
  extensionNames?: string[];
  missingResources?: MissingResource[];
}

export interface AiGeneratedEvent {
  id: string;
  status: string;
  error?: { message: string } | null;
  resultMessage: string;
  changes: GeneratedChange[];
}
