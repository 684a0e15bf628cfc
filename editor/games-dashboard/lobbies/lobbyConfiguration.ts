/*
 * Holds the rules of the lobby form as pure functions, so that they can be tested without
 * rendering.
 */
import type { LobbyConfiguration } from '@editor/services/play';

/** Both included. */
export const getNumbers = (first: number, last: number): number[] =>
  Array.from({ length: Math.max(0, last - first + 1) }, (_, index) => first + index);

/** A lobby can't wait for more players than it holds. */
export function changeMaxPlayers(
  configuration: LobbyConfiguration,
  wanted: number,
  mostPlayers: number,
): LobbyConfiguration {
  // The floor of 2 is applied last and so wins even over a lower limit: with a limit of 1, the
  // result is still 2.
  const maxPlayers = Math.max(2, Math.min(wanted, mostPlayers));
  return { ...configuration, maxPlayers, minPlayers: Math.min(configuration.minPlayers, maxPlayers) };
}

/**
 * Compares field by field, because edits create new objects. A new editable field has to be added
 * here, or changing it alone wouldn't enable Save.
 */
export const isSameConfiguration = (one: LobbyConfiguration, other: LobbyConfiguration): boolean =>
  one.minPlayers === other.minPlayers &&
  one.maxPlayers === other.maxPlayers &&
  one.canJoinAfterStart === other.canJoinAfterStart;
