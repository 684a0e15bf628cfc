import type { PlayedGame } from '@core/testing/playProject';

/** Steers toward one nut after the other, as long as the game lets one. Returns the time that is left. */
export const collectNuts = (game: PlayedGame): Promise<number> =>
  game.page.evaluate<number>(`(() => {
    const scene = gamePage.game.getSceneStack().getCurrentScene();
    const [car] = scene.getObjects('Car');
    const get = (name) => scene.getVariables().get(name).toObject();
    const keyCodes = { ArrowLeft: 37, ArrowUp: 38, ArrowRight: 39, ArrowDown: 40 };
    const press = (code, isDown) => window.dispatchEvent(
      new KeyboardEvent(isDown ? 'keydown' : 'keyup', { code, key: code, keyCode: keyCodes[code] }),
    );
    for (let frame = 0; frame < 60 * 100 && get('Part') !== 'Again'; frame++) {
      const distanceTo = (nut) => Math.hypot(nut.x - car.x, nut.y - car.y);
      const [nut] = [...scene.getObjects('Nut')].sort((one, other) => distanceTo(one) - distanceTo(other));
      if (nut) {
        const toNut = (Math.atan2(nut.y - car.y, nut.x - car.x) * 180) / Math.PI;
        const turn = ((toNut - car.angle + 540) % 360 + 360) % 360 - 180;
        press('ArrowLeft', turn < -4);
        press('ArrowRight', turn > 4);
        const isTooFast = Math.abs(turn) > 35 && get('Speed') > 900;
        press('ArrowUp', !isTooFast);
        press('ArrowDown', isTooFast);
      }
      gamePage.runFrame(1000 / 60, false);
    }
    return get('TimeLeft');
  })()`);
