import { findNumberedVariants } from '@core/tables/numberedVariants';
import type { RuntimeGame } from '@runtime/engine';

/** Plays in turn the sounds that are named alike but for a number. */
export class SoundVariants {
  private readonly turns = new Map<string, { names: string[]; next: number }>();

  play(game: RuntimeGame, name: string, volume: number): void {
    if (!name) return;
    const turn = this.turns.get(name) ?? {
      names: findNumberedVariants(
        name,
        game.resources.getAll('audio').map((resource) => resource.name),
      ),
      next: 0,
    };
    this.turns.set(name, turn);
    game.sounds.playSound(turn.names[turn.next++ % turn.names.length]!, false, volume, 1);
  }
}
