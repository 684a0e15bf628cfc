/**
 * The rules of all generated 2D games, one frame at a time, as the text that stands in their only event. Edits find that
 * event by this text: after a change here, add its hash to the `scriptVersions` of `arcadeRules.ts`.
 */
export const arcadeScript = `function arcade(scene, rules) {
  // The objects are found by their names: Hero, Prize, Hazard, Ledge, Pulse, Status and Help. If you rename one of them,
  // change its name here too, or the game stops. The last line holds the numbers of the game.
  const [hero] = scene.getObjects('Hero');
  const [status] = scene.getObjects('Status');
  const [help] = scene.getObjects('Help');
  if (!hero || !status || !help) return;
  const prizes = scene.getObjects('Prize');
  const hazards = scene.getObjects('Hazard');
  const ledges = scene.getObjects('Ledge');

  const { mode, pattern, economy } = rules;
  const isRunner = mode === 'runner';
  const isPlatform = mode === 'platform';
  const isShooter = mode === 'shooter';
  const isJumping = isRunner || isPlatform;
  const isFalling = isShooter || mode === 'catch';
  const isSwinging = isPlatform || (!isRunner && !isFalling && pattern !== 'chase');
  const helpTexts = {
    runner: 'SPACE / Tap to jump  •  Collect prizes',
    platform: 'Move with arrows or A/D  •  Space to jump',
    shooter: 'Move left & right  •  Auto fire',
    dodge: 'Survive  •  Arrows or drag',
  };

  const limit = (value, min, max) => Math.min(max, Math.max(min, value));
  const random = (min, max) => min + Math.random() * (max - min);
  const isNear = (one, other) => {
    const x = one.getX() + one.getWidth() / 2 - other.getX() - other.getWidth() / 2;
    const y = one.getY() + one.getHeight() / 2 - other.getY() - other.getHeight() / 2;
    return Math.hypot(x, y) < 0.41 * (one.getWidth() + other.getWidth());
  };
  const isAbove = (ledge) =>
    hero.getX() + 47 > ledge.getX() && hero.getX() + 9 < ledge.getX() + ledge.getWidth();
  const play = (name) => {
    const { sound } = vnrt.evtTools;
    if (sound && sound.playSound) sound.playSound(scene, 'assets/sfx/' + name + '.ogg', false, 32, 1);
  };

  const input = scene.getGame().input;
  const isDown = (...keyCodes) => keyCodes.some((keyCode) => input.isKeyPressed(keyCode));
  const isPointing = input.isMouseButtonPressed(0);
  const [space, left, up, right, down, a, b, d, r, s, w] = [32, 37, 38, 39, 40, 65, 66, 68, 82, 83, 87];

  scene.arcadeRound = scene.arcadeRound || {
    initial: [hero, ...prizes, ...hazards].map((object) => [object.getX(), object.getY()]),
    help: [help.getX(), help.getY(), help.getCharacterSize(), help.getText()],
    bank: 0,
    buyHeld: false,
    held: false,
    over: false,
    started: false,
    rest: 0,
    life: 0,
  };
  const round = scene.arcadeRound;
  const dt = Math.min(0.04, scene.getElapsedTime() / 1000);

  const isBuying = isDown(b);
  if (economy && isBuying && !round.buyHeld && !round.over && round.bank >= economy.price && round.life < 9) {
    round.bank -= economy.price;
    round.life += 1;
    play('powerup');
  }
  round.buyHeld = isBuying;

  const isHeld = isPointing || isDown(space, up, w);
  const isJumpPressed = isHeld && !round.held;
  round.held = isHeld;
  if (round.over) {
    // Whoever was still steering would never see the result.
    round.rest -= dt;
    if (!isDown(r) && (!isJumpPressed || round.rest > 0)) return;
  }

  if (!round.started || round.over) {
    const start = { over: false, started: true, score: 0, life: rules.lives, elapsed: 0 };
    Object.assign(round, start, { vy: 0, immune: 0, shot: 0, ground: false });
    [hero, ...prizes, ...hazards].forEach((object, i) => {
      if (round.initial[i]) object.setPosition(round.initial[i][0], round.initial[i][1]);
    });
    for (const pulse of scene.getObjects('Pulse')) pulse.deleteFromScene();
    help.setPosition(round.help[0], round.help[1]);
    help.setCharacterSize(round.help[2]);
    const helpText = helpTexts[mode] || 'Collect prizes, avoid hazards  •  Arrows or drag';
    help.setText(rules.hasOwnHelp ? round.help[3] : helpText);
    // Whoever starts inside a ledge would fall through it.
    const floor = ledges.find(
      (ledge) =>
        isAbove(ledge) &&
        hero.getY() + 56 > ledge.getY() &&
        hero.getY() < ledge.getY() + ledge.getHeight(),
    );
    if (floor) hero.setY(floor.getY() - 56);
  }

  round.elapsed += dt;
  round.immune -= dt;
  round.shot -= dt;
  if (round.elapsed > 5) help.setText('');

  const steer = (distance, forward, back) =>
    isPointing ? limit(distance / 35, -1, 1) : Number(forward) - Number(back);
  if (!isRunner) {
    const toPointer = input.getCursorX() - hero.getX() - 28;
    const way = steer(toPointer, isDown(right, d), isDown(left, a));
    hero.setX(limit(hero.getX() + way * dt * rules.speed, 0, 1224));
  }
  if (isJumping) {
    if (isJumpPressed && round.ground) {
      round.vy = -825;
      play('laser');
    }
    round.ground = false;
    round.vy += 1750 * dt;
    const feet = hero.getY() + 56;
    let y = hero.getY() + round.vy * dt;
    for (const ledge of ledges) {
      const top = ledge.getY();
      if (round.vy < 0 || !isAbove(ledge) || feet > top + 1 || y + 56 < top) continue;
      y = top - 56;
      round.vy = 0;
      round.ground = true;
    }
    // Who has fallen out of the field comes back from above.
    if (y > 720) {
      y = -56;
      round.vy = 0;
    }
    hero.setY(y);
  } else if (!isFalling) {
    const toPointer = input.getCursorY() - hero.getY() - 28;
    const way = steer(toPointer, isDown(down, s), isDown(up, w));
    hero.setY(limit(hero.getY() + way * dt * rules.speed, 98, 655));
  }

  const drift = rules.dangerSpeed * (1 + Math.min(0.6, 0.012 * round.elapsed));
  if (isShooter && round.shot <= 0) {
    const pulse = scene.createObject('Pulse');
    if (pulse) {
      pulse.setPosition(hero.getX() + 22, hero.getY() - 15);
      pulse.setWidth(12);
      pulse.setHeight(28);
    }
    round.shot = 0.24;
  }

  const hit = () => {
    if (round.immune > 0) return;
    round.immune = 1.35;
    round.life -= 1;
    play('hit');
  };
  const respawn = (object) => {
    if (isRunner) {
      object.setPosition(random(1300, 1840), object.getName() === 'Prize' ? random(430, 560) : 608);
    } else if (isFalling) {
      object.setPosition(random(30, 1190), random(-260, 25));
    } else if (isPlatform) {
      const ledge = ledges[Math.floor(Math.random() * ledges.length)];
      if (ledge) object.setPosition(ledge.getX() + random(10, ledge.getWidth() - 46), ledge.getY() - 56);
    } else {
      object.setPosition(random(45, 1160), random(160, 610));
    }
  };
  const isGone = (object) => object.getX() < -60 || object.getY() > 720;

  if (mode === 'dodge') round.score = Math.floor(round.elapsed);
  for (const prize of prizes) {
    if (isRunner) prize.setX(prize.getX() - 1.6 * drift * dt);
    if (isFalling) prize.setY(prize.getY() + drift * dt);
    if (isGone(prize)) respawn(prize);
    if (isNear(prize, hero)) {
      round.score += 1;
      play('powerup');
      respawn(prize);
    }
  }

  hazards.forEach((hazard, i) => {
    const x = hazard.getX();
    const y = hazard.getY();
    if (isRunner) {
      hazard.setX(x - 1.6 * drift * dt);
    } else if (isFalling) {
      hazard.setY(y + drift * dt);
      if (pattern === 'wave') hazard.setX(limit(x + Math.sin(4 * round.elapsed + i) * dt * 110, 0, 1228));
    } else if (!isSwinging) {
      const distance = Math.hypot(hero.getX() - x, hero.getY() - y) || 1;
      const step = Math.min(distance, 0.72 * drift * dt) / distance;
      hazard.setPosition(x + (hero.getX() - x) * step, y + (hero.getY() - y) * step);
    } else {
      const [startX, startY] = round.initial[1 + prizes.length + i] || [x, y];
      hazard.setX(limit(startX + 185 * Math.sin((round.elapsed * drift) / 185 + i), 12, 1200));
      if (!isPlatform)
        hazard.setY(limit(startY + 115 * Math.sin((round.elapsed * drift) / 120 + i), 120, 645));
    }
    if (isGone(hazard)) {
      respawn(hazard);
      if (isShooter) hit();
    }
    if (isNear(hazard, hero)) {
      hit();
      if (!isSwinging) respawn(hazard);
    }
  });

  for (const pulse of scene.getObjects('Pulse')) {
    pulse.setY(pulse.getY() - 840 * dt);
    const target = hazards.find((hazard) => isNear(hazard, pulse));
    if (target) {
      round.score += 1;
      play('explosion');
      respawn(target);
    }
    if (target || pulse.getY() < -40) pulse.deleteFromScene();
  }
  hero.setOpacity(round.immune > 0 && Math.floor(round.elapsed * 12) % 2 === 1 ? 85 : 255);

  const isLost = round.life <= 0;
  round.over = isLost || round.score >= rules.goal;
  if (round.over && !isLost && economy) round.bank += economy.win;
  const title = mode === 'dodge' ? 'Time ' : 'Score ';
  const shop = economy ? '     Points ' + round.bank + '     B: +1 life for ' + economy.price : '';
  status.setText(title + round.score + ' / ' + rules.goal + '     Lives ' + round.life + shop);
  if (round.over) {
    const won = 'You win!' + (economy ? ' +' + economy.win + ' points' : '');
    help.setText((isLost ? 'Game over' : won) + '    •    R or tap to play again');
    help.setCharacterSize(40);
    help.setPosition(640 - help.getWidth() / 2, 300);
    round.rest = 1;
    play(isLost ? 'lose' : 'powerup');
  }
}`;
