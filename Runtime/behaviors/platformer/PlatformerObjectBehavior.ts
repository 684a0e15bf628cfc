import { platformerProperties } from '@core/tables/behaviorProperties';
import { readPropertyValues } from '@core/tables/propertyValues';
import type { BehaviorData } from '@core/tables/savedFormat';
import { toRadians } from '../../angles';
import { clamp, moveToward } from '../../numbers';
import { precision } from '../../objects/PlacedObject';
import type { RuntimeObject } from '../../objects/RuntimeObject';
import type { Kinds } from '../../savedClasses';
import { FloorWatch } from '../FloorWatch';
import { restingReach } from '../RuntimeBehavior';
import { SteeredBehavior } from '../SteeredBehavior';
import { PlatformBehavior } from './PlatformBehavior';
import { isJumpThrough, isLadder, isWall, lookAhead, type PlatformTest, Surroundings } from './Surroundings';

/** Speeds are in pixels per second, times in seconds. */
const defaults = readPropertyValues(platformerProperties);

/** Into how many steps the way of a frame is divided at most, whatever speed and size the character has. */
const mostSteps = 1000;
/** How far below its feet a character still is on a floor. */
const floorReach = 1;
/** In the air, such a short step tells a slope from the edge of a platform. */
const slopeProbe = 1 / 8;

const isPlatform = (value: unknown): boolean => value instanceof PlatformBehavior;
interface Controls {
  left: boolean;
  right: boolean;
  up: boolean;
  down: boolean;
  jump: boolean;
}
const noControls: Controls = { left: false, right: false, up: false, down: false, jump: false };

/** Moves a character that runs, jumps, falls and climbs. */
export class PlatformerObjectBehavior extends SteeredBehavior<typeof defaults> {
  static override readonly notSaved = ['around', 'floorWatch'];
  static readonly kinds: Kinds = { floor: isPlatform, platformsBelow: isPlatform };

  private readonly around = new Surroundings(this.owner);
  private controls = { ...noControls };
  /** To the right above 0. */
  private speed = 0;
  /** Down above 0. */
  private fallSpeed = 0;
  private floor: PlatformBehavior | null = null;
  /** Where the floor was when the character last stood on it: it carries the character along. */
  private floorX = 0;
  private floorY = 0;
  private readonly floorWatch = new FloorWatch();
  /** Where the character itself stood then. */
  private standingX = 0;
  private standingY = 0;
  private feetY = 0;
  /** Its left or right edge then, whichever was at a wall. */
  private sideX = 0;
  /** The jump-through platforms that were just below the feet after the last step. */
  private platformsBelow: PlatformBehavior[] = [];
  /** How deep the character has been in walls since it couldn't leave them; 0 when none holds it. */
  private heldDepth = 0;
  private isClimbing = false;
  private isInJump = false;
  private sustainedTime = 0;
  /** Where it has last run into a wall, without leaving it since: 1 to the right, -1 to the left. */
  private wallSide = 0;
  /** In this frame. */
  private hasHitCeiling = false;
  private hasLanded = false;
  private hasEndedJump = false;
  private wasJumpHeld = false;
  private wasJumpSimulated = false;
  private hasExtraJump = false;
  private hasMoved = false;

  constructor(owner: RuntimeObject, data: BehaviorData) {
    super(owner, data, defaults);
  }
  override onDeActivate(): void {
    this.speed = 0;
    this.fallSpeed = 0;
    this.floor = null;
    this.platformsBelow = [];
    this.isClimbing = false;
    this.isInJump = false;
    this.wallSide = 0;
    this.hasHitCeiling = false;
    this.hasLanded = false;
    this.hasEndedJump = false;
    this.hasMoved = false;
  }

  override doStepPreEvents(): void {
    const { owner, settings } = this;
    const seconds = owner.getElapsedTime() / 1000;
    if (seconds <= 0) {
      // What is simulated during a pause doesn't happen afterwards.
      this.controls = { ...noControls };
      return;
    }
    const isJumpSimulated = this.controls.jump;
    if (settings.useDefaultControls && !this.owner.isSteeredElsewhere) this.readKeys();
    const { controls } = this;
    // Trampolines also throw a player who still holds the key of the last jump.
    const isThrown = isJumpSimulated && !this.wasJumpSimulated && !this.isInJump;
    const isJumpNew = isThrown || (controls.jump && !this.wasJumpHeld);
    this.wasJumpSimulated = isJumpSimulated;

    this.hasHitCeiling = false;
    this.hasLanded = false;
    this.hasEndedJump = false;
    const risen = this.findRisenLedges();
    this.followFloor();
    this.leaveWalls();
    // After the walls: they can push the character into the slope that it stands on.
    this.standOnRisen(risen);
    // From here on, the character moves by itself.
    const startX = owner.getX();
    const startY = owner.getY();
    // It counts as moving all the while, although it can stand still for a frame in between.
    const isTurningAround = this.speed * this.getDirection() < 0;
    this.changeSpeed(seconds);
    this.startOrEndClimbing();
    if (isJumpNew && this.canJump()) this.startJump();
    this.dropThroughFloor();
    // In small steps, to avoid tunnelling at high speeds. On long ones, it would also climb higher steps.
    const distance = Math.hypot(this.speed, Math.max(Math.abs(this.fallSpeed), settings.jumpSpeed)) * seconds;
    const longest = Math.max(4, Math.min(owner.getWidth(), owner.getHeight()) / 2);
    const walked = Math.abs(this.speed * seconds);
    const steps = clamp(Math.ceil(Math.max(distance / longest, walked / this.leastTestedStep)), 1, mostSteps);
    for (let step = 0; step < steps; step++) this.move(seconds / steps);

    this.floorWatch.walked = owner.getX() - startX;
    this.hasMoved =
      isTurningAround ||
      Math.abs(owner.getX() - startX) > precision ||
      Math.abs(owner.getY() - startY) > precision;
    this.platformsBelow = this.isClimbing ? [] : this.around.findLedgesBelow();
    this.wasJumpHeld = controls.jump;
    this.controls = { ...noControls };
  }

  // --- Controls

  private readKeys(): void {
    const { input } = this.owner.getGame();
    const { controls } = this;
    controls.left ||= input.isKeyPressed('Left');
    controls.right ||= input.isKeyPressed('Right');
    controls.up ||= input.isKeyPressed('Up');
    controls.down ||= input.isKeyPressed('Down');
    controls.jump ||= input.isKeyPressed('Space') || input.isKeyPressed('LeftShift');
  }
  private getDirection(): number {
    return Number(this.controls.right) - Number(this.controls.left);
  }
  private changeSpeed(seconds: number): void {
    const { settings } = this;
    const direction = this.getDirection();
    const fastest = direction * settings.maxSpeed;
    const isPushing = direction !== 0 && direction === this.wallSide;
    if (direction === 0) this.speed = moveToward(this.speed, 0, settings.deceleration * seconds);
    // What it pushes can give way: it stays in touch with that.
    else if (isPushing && this.around.meets(isWall, fastest * seconds)) this.speed = fastest;
    else this.speed = this.getNextSpeed(this.speed, fastest, settings.acceleration, seconds);
  }
  private startOrEndClimbing(): void {
    const { up, down } = this.controls;
    // The feet stand just above a ladder that leads down from here.
    const reach = down && this.floor ? floorReach * 2 : 0;
    if (!this.around.meets(isLadder, 0, reach)) this.isClimbing = false;
    else if (!this.isClimbing && (up || (down && this.floor?.getPlatformType() !== 'Platform'))) {
      this.isClimbing = true;
      this.isInJump = false;
      this.fallSpeed = 0;
      this.floor = null;
    }
  }
  private startJump(): void {
    this.hasExtraJump = false;
    this.isClimbing = false;
    this.isInJump = true;
    this.sustainedTime = 0;
    this.fallSpeed = -this.settings.jumpSpeed;
    this.floor = null;
  }
  /** Down leads through a platform that can be jumped through, unless solid ground is there too. */
  private dropThroughFloor(): void {
    if (!this.controls.down || !this.floor || !isJumpThrough(this.floor)) return;
    const depth = floorReach * 2;
    if (this.around.meets(isWall, 0, depth)) return;
    // A character inside such a platform passes through it.
    this.owner.setY(this.owner.getY() + depth);
    this.floor = null;
  }

  // --- Moving

  private move(seconds: number): void {
    this.moveSideways(this.speed * seconds);
    if (this.isClimbing) {
      const direction = Number(this.controls.down) - Number(this.controls.up);
      const startY = this.owner.getY();
      const isFree = this.moveVertically(direction * this.settings.ladderClimbingSpeed * seconds);
      if (!isFree && direction > 0) this.land();
      else if (!isFree) this.moveToLadder(this.settings.ladderClimbingSpeed * seconds);
      if (direction < 0 && !this.around.meets(isLadder)) this.leaveLadder(startY);
    } else if (this.floor) this.stayOnFloor(Math.abs(this.speed * seconds));
    else this.fly(seconds);
  }

  /** What is in the way may only be the edge of the opening that the ladder leads through. */
  private moveToLadder(most: number): void {
    const ladder = this.around.find(isLadder)[0]?.owner;
    if (!ladder) return;
    const aside = ladder.getCenterXInScene() - this.owner.getCenterXInScene();
    if (Math.abs(aside) < this.owner.getWidth() / 2) this.moveSideways(clamp(aside, -most, most));
  }
  /** Over the last rung there is nothing to hold on to, but there may be a floor. */
  private leaveLadder(lastY: number): void {
    const { owner } = this;
    const y = owner.getY();
    const reach = lastY - y + floorReach;
    if (this.around.findFloor(reach)) {
      this.isClimbing = false;
      this.moveVertically(reach);
      this.land();
    } else {
      this.around.approach(y, lastY, (at) => owner.setY(at), isLadder);
      // Just deep enough to go on touching it.
      owner.setY(owner.getY() + 3 * precision);
    }
  }

  private fly(seconds: number): void {
    const { settings } = this;
    // Not at the beginning of a scene, when it has yet to find the ground that it stands on.
    const wasFalling = this.fallSpeed > 0;
    const isSustained = this.isInJump && this.controls.jump && settings.jumpSustainTime > 0;
    // Gravity can begin within a step: with whole ones, equal jumps would differ by what the character rises in one.
    const fallTime = isSustained ? clamp(this.sustainedTime - settings.jumpSustainTime, 0, seconds) : seconds;
    this.sustainedTime = fallTime < seconds ? this.sustainedTime + seconds : Number.POSITIVE_INFINITY;
    if (fallTime > 0)
      this.fallSpeed = Math.min(settings.maxFallingSpeed, this.fallSpeed + settings.gravity * fallTime);
    if (this.fallSpeed >= 0) this.isInJump = false;
    // It gathers no speed there, but a jump goes on afterwards.
    if (this.owner.isHeld('Y')) {
      this.fallSpeed = Math.min(0, this.fallSpeed);
      return;
    }
    if (this.moveVertically(this.fallSpeed * seconds)) return;
    // The way was blocked: by the ground, or by a ceiling.
    if (this.fallSpeed > 0) {
      this.land();
      this.hasLanded = wasFalling && this.floor !== null;
    } else this.hasEndedJump = this.isInJump;
    this.fallSpeed = 0;
    this.isInJump = false;
  }
  private land(): void {
    const floor = this.around.findFloor(floorReach);
    if (!floor) return;
    this.rememberFloor(floor);
    this.isClimbing = false;
  }
  private rememberFloor(floor: PlatformBehavior): void {
    this.floor = floor;
    const { x, y } = floor.owner.getContentPosition();
    this.floorX = x;
    this.floorY = y;
    this.standingX = this.owner.getX();
    this.standingY = this.owner.getY();
    this.feetY = this.owner.getBottom();
    this.sideX = this.getWallSideX();
  }
  private getWallSideX(): number {
    return this.wallSide > 0 ? this.owner.getRight() : this.owner.getLeft();
  }

  /** Whether events have raised or lowered the character since it last stood on its floor. */
  private isPlaced(): boolean {
    return this.owner.getY() !== this.standingY;
  }
  /** Whether events have also put its feet elsewhere: what the floor did meanwhile doesn't matter to it then. */
  private isTakenOff(): boolean {
    return this.isPlaced() && Math.abs(this.owner.getBottom() - this.feetY) > floorReach;
  }
  /** A floor that moves takes the character with it. */
  private followFloor(): void {
    if (!this.floor) return;
    const { owner } = this.floor;
    if (owner.wasDeleted() || !this.floor.activated()) {
      this.floor = null;
      return;
    }
    // With a picture of another width, the character would no longer be at the wall: it would walk on, and count as moving.
    if (this.wallSide !== 0 && this.owner.getX() === this.standingX)
      this.owner.setX(this.standingX + this.sideX - this.getWallSideX());
    const position = owner.getContentPosition();
    const x = this.floorWatch.getCarry(position.x - this.floorX, this.owner.getWidth());
    // Another picture or size leaves the feet on the floor, unless events have placed the character themselves.
    const grown = this.isPlaced() ? 0 : this.owner.getBottom() - this.feetY;
    const y = this.isTakenOff() ? 0 : position.y - this.floorY - grown;
    // The floor has already moved: one that rises would be a step in the way sideways.
    if (y !== 0) this.owner.setY(this.owner.getY() + y);
    if (x !== 0) this.moveSideways(x);
  }
  /**
   * By now the floor may have moved on, and the character may have another picture: it isn't shown in the air. Where
   * events have placed it, it stays for this frame.
   */
  override doStepPostEvents(): void {
    const { floor, owner } = this;
    this.floorWatch.update(owner.getX(), floor && floor.owner.getContentPosition().x - this.floorX);
    // The first events of a scene lay it out: a ground that they place isn't moving yet, and carries nobody sideways.
    if (floor && owner.getScene().hasJustBegun()) this.floorX = floor.owner.getContentPosition().x;
    if (!floor || this.isPlaced() || owner.getX() !== this.standingX || owner.getElapsedTime() <= 0) return;
    this.followFloor();
    if (this.floor) this.rememberFloor(this.floor);
  }
  /**
   * The jump-through platforms that have come up to the feet since the last step: the character stands on them. What it
   * gets into by itself, or because events or its floor lower it, it passes through.
   */
  private findRisenLedges(): PlatformBehavior[] {
    const { floor, owner, platformsBelow } = this;
    if (platformsBelow.length === 0) return [];
    if (floor && this.isTakenOff() && owner.getBottom() > this.feetY) return [];
    const touched = this.around.find();
    // The floor takes it along. Rounding, and a floor that turns, can still leave the feet inside.
    return platformsBelow.filter((platform) => platform === floor || touched.includes(platform));
  }
  private standOnRisen(risen: readonly PlatformBehavior[]): void {
    const { owner } = this;
    const isRisen: PlatformTest = (platform) => risen.includes(platform);
    if (risen.length === 0 || !this.around.meets(isRisen)) return;
    const startY = owner.getY();
    this.around.raiseAbove(owner.getHeight() / 2, isRisen);
    if (this.around.meets((platform) => isWall(platform) || isRisen(platform))) owner.setY(startY);
    else {
      this.land();
      this.fallSpeed = 0;
      this.isInJump = false;
    }
  }
  /** A wall that moves pushes the character away, but not into another one, where it would be stuck for good. */
  private leaveWalls(): void {
    const { owner } = this;
    const { x, y } = owner;
    const { heldDepth } = this;
    this.heldDepth = 0;
    const findWalls = () => this.around.find(isWall).map((each) => each.owner);
    const walls = findWalls();
    if (walls.length === 0) return;
    owner.separateFrom(walls);
    const otherWalls = findWalls();
    if (otherWalls.length === 0) return;
    const [movedX, movedY] = [owner.getX() - x, owner.getY() - y];
    // It may leave them all at once. Any further away would be the other side of a wall.
    owner.separateFrom([...walls, ...otherWalls]);
    const isNear =
      Math.abs(owner.getX() - x) < owner.getWidth() && Math.abs(owner.getY() - y) < owner.getHeight();
    if (isNear && findWalls().length === 0) return;
    owner.setPosition(x, y);
    // A leaning wall pushes it along the floor, up a slope even further. One that comes straight down doesn't move it.
    const aside = (movedX ** 2 + movedY ** 2) / movedX;
    for (const distance of [aside, aside * 2]) {
      if (Math.abs(distance) <= owner.getWidth()) this.moveSideways(distance);
      if (!this.around.meets(isWall)) return;
      owner.setPosition(x, y);
    }
    // Between a slope and a wall, only the way up leads out.
    const rise = owner.getHeight() / 2;
    if (!this.around.meets(isWall, 0, -rise)) {
      this.around.raiseAbove(rise, isWall);
      return;
    }
    // What is buried doesn't walk through the rock.
    const most = (owner.getWidth() * owner.getHeight()) / 2;
    this.heldDepth = Math.min(most, Math.max(heldDepth, this.around.getDepthInWalls()));
  }
  /**
   * Steepness shows only over a distance: a small step alone could be up a bump between two platforms. With the default
   * slope angle, 4.2 pixels lead over steps of 8 pixels, and 4 pixels don't. Characters of up to 24 pixels have to jump onto
   * those: their tiles can be as low.
   */
  private get leastTestedStep(): number {
    return this.owner.getHeight() > 24 ? 4.2 : 4;
  }
  /** How far the steepest slope rises over a distance. */
  private getSlopeHeight(distance: number): number {
    return Math.abs(distance) * Math.tan(toRadians(Math.min(85, this.settings.slopeMaxAngle)));
  }
  /** How much higher or lower the ground may be after a step of this length. */
  private getStepHeight(distance: number): number {
    return this.getSlopeHeight(distance) + floorReach;
  }
  /** Goes down with a slope, or by a low step. Where the ground falls off too steeply, the character falls. */
  private stayOnFloor(walked: number): void {
    const tested = this.leastTestedStep;
    const ahead = Math.sign(this.speed) * (tested - walked);
    // The ground below a low step is level: a little farther on, it is still in reach. That of a steep slope isn't.
    const isAtStep = walked > 0 && this.around.findFloor(this.getStepHeight(tested), ahead);
    const reach = this.getStepHeight(isAtStep ? tested : walked);
    if (!this.around.findFloor(reach) && !(walked > 0 && this.stepOntoLedge())) {
      this.floor = null;
      this.fallSpeed = 0;
      return;
    }
    if (walked > 0) this.moveVertically(reach);
    this.land();
  }

  /**
   * Between the planks of a bridge, the character can fall by a few pixels, and get into the next one from its side. It
   * stands on that where its floor ends.
   */
  private stepOntoLedge(): boolean {
    const rise = this.getStepHeight(this.leastTestedStep);
    const entered = this.around.find(isJumpThrough);
    if (entered.length === 0) return false;
    const above = this.around.find(isJumpThrough, 0, -rise);
    const isLow: PlatformTest = (platform) => entered.includes(platform) && !above.includes(platform);
    if (!entered.some(isLow) || this.around.meets(isWall, 0, -rise)) return false;
    this.around.raiseAbove(rise, isLow);
    return true;
  }

  /** Stops at walls, and walks up slopes that aren't too steep. */
  private moveSideways(distance: number): void {
    if (distance === 0) return;
    const { owner } = this;
    const startX = owner.getX();
    const startY = owner.getY();
    const side = Math.sign(distance);
    // Unless it still pushes something that gives way.
    if (side !== this.wallSide || !this.around.meets(isWall, side * restingReach)) this.wallSide = 0;
    const tested = side * Math.max(Math.abs(distance), this.leastTestedStep);
    const height = this.getStepHeight(tested);
    const isEntered = this.around.watchEntries(Math.max(Math.abs(tested), height));
    const canStepUp = this.floor !== null || this.isClimbing;
    // In walls that it couldn't leave, it can walk on, and so out of them, but no deeper into them.
    const isObstacle: PlatformTest = (platform) =>
      isWall(platform) &&
      (this.heldDepth === 0 || this.around.getDepthInWalls() > this.heldDepth + precision);
    const isLedge: PlatformTest = (platform) => isJumpThrough(platform) && isEntered(platform);
    const isMet: PlatformTest = (platform) => isObstacle(platform) || isLedge(platform);
    const met = this.around.find(isMet, lookAhead(distance));
    const above = met.length > 0 ? this.around.find(isMet, tested, -height) : [];
    owner.setX(startX + distance);
    if (met.length === 0) return;

    // A jump-through platform is in the way only where a step leads onto it, not with its side or from below.
    const isTop: PlatformTest = (platform) => isLedge(platform) && !above.includes(platform);
    const isAtSlope = (isSought: PlatformTest) => this.isAtSlope(startX, distance, isSought);
    const canStepOnTop = canStepUp || (met.some(isTop) && isAtSlope(isTop));
    const isInTheWay: PlatformTest = (platform) => isObstacle(platform) || (canStepOnTop && isTop(platform));
    if (!met.some(isInTheWay)) return;

    let rise = canStepUp || isAtSlope(isInTheWay) ? height : 0;
    if (rise > 0 && above.some(isWall)) {
      const isFree = (x: number, y: number) => {
        owner.setPosition(x, y);
        return !this.around.meets(isInTheWay);
      };
      const isRoom = () => isFree(startX + tested, startY - rise) && isFree(startX + distance, startY - rise);
      // It is a wall, unless a low ceiling leaves room only for a part of the steepest slope.
      if (this.heldDepth > 0 || isFree(startX, startY - height)) rise = 0;
      while (rise > 0 && !isRoom()) rise -= floorReach;
    }
    if (rise > 0) {
      owner.setPosition(startX + distance, startY);
      this.around.raiseAbove(rise, isInTheWay);
      this.wallSide = 0;
    } else {
      // Without room for the step, it walks past the side of a ledge, but not into a slope. It is still where it has last
      // looked for room: a ledge in front of a wall stops it, too.
      const isBlocking = met.some(isTop) && isAtSlope(isTop) ? isInTheWay : isObstacle;
      owner.setPosition(startX + distance, startY);
      if (!met.some(isBlocking)) return;
      this.around.approach(0, lookAhead(distance), (at) => owner.setX(startX + at), isBlocking);
      this.speed = 0;
      this.wallSide = side;
    }
  }

  /** Whether what is in the way sideways is a slope that can be walked on. */
  private isAtSlope(startX: number, distance: number, isInTheWay: PlatformTest): boolean {
    const { owner } = this;
    this.around.approach(0, lookAhead(distance), (at) => owner.setX(startX + at), isInTheWay);
    const height = this.getSlopeHeight(slopeProbe);
    const isBlocked = this.around.meets(isInTheWay, Math.sign(distance) * slopeProbe, -height);
    owner.setX(startX + distance);
    return !isBlocked;
  }

  /** Returns false when something was in the way. */
  private moveVertically(distance: number): boolean {
    if (distance === 0) return true;
    const { owner } = this;
    const startY = owner.getY();
    // Such a platform is passed from below, and landed on from above.
    const isEntered = this.around.watchEntries(Math.abs(distance));
    const isInTheWay: PlatformTest = (platform) =>
      isWall(platform) ||
      (isJumpThrough(platform) && distance > 0 && !this.isClimbing && isEntered(platform));
    if (!this.around.meets(isInTheWay, 0, lookAhead(distance))) {
      owner.setY(startY + distance);
      return true;
    }
    this.around.approach(0, lookAhead(distance), (at) => owner.setY(startY + at), isInTheWay);
    if (distance < 0) this.hasHitCeiling = true;
    return false;
  }

  /** It stops just short of platforms: for players, it touches what it stands on, and what it has run into. */
  override restsAgainst(other: RuntimeObject): boolean {
    const { floor, wallSide } = this;
    const isOther: PlatformTest = (platform) => platform.owner === other;
    const isOtherWall: PlatformTest = (platform) => isOther(platform) && isWall(platform);
    // Events that turn it around at a wall would turn it back in the next frame, before it has moved away.
    const isAtWall = wallSide !== 0 && this.getDirection() !== -wallSide;
    return (
      (floor !== null && this.around.meets((each) => isOther(each) && !isLadder(each), 0, floorReach)) ||
      (isAtWall && this.around.meets(isOtherWall, wallSide * restingReach)) ||
      (this.hasHitCeiling && this.around.meets(isOtherWall, 0, -floorReach))
    );
  }

  // --- For events

  simulateLeftKey(): void {
    this.controls.left = true;
  }
  simulateRightKey(): void {
    this.controls.right = true;
  }
  simulateUpKey(): void {
    this.controls.up = true;
  }
  simulateDownKey(): void {
    this.controls.down = true;
  }
  simulateJumpKey(): void {
    this.controls.jump = true;
  }
  canJump(): boolean {
    return this.floor !== null || this.isClimbing || this.hasExtraJump;
  }
  /** Once more, although the character is in the air. */
  setCanJump(): void {
    this.hasExtraJump = true;
  }
  /** Ends the rising part of a jump. */
  abortJump(): void {
    if (!this.isInJump) return;
    this.isInJump = false;
    this.fallSpeed = 0;
  }

  isOnFloor(): boolean {
    return this.floor !== null;
  }
  isOnLadder(): boolean {
    return this.isClimbing;
  }
  /** Still in the frame in which it hits its head: only then, it touches the block that it jumps against. */
  isJumping(): boolean {
    return this.isInJump || this.hasEndedJump;
  }
  /** Still in the frame in which it lands: what it lands on may be so low that it only touches that then. */
  isFalling(): boolean {
    return (!this.floor || this.hasLanded) && !this.isClimbing && !this.isJumping();
  }
  isMovingEvenALittle(): boolean {
    return this.hasMoved;
  }

  getCurrentSpeed(): number {
    return this.speed;
  }
  setCurrentSpeed(speed: number): void {
    this.speed = speed;
  }
  getCurrentFallSpeed(): number {
    return this.fallSpeed;
  }
  setCurrentFallSpeed(speed: number): void {
    this.fallSpeed = speed;
    if (speed < 0) this.floor = null;
  }
  getJumpSpeed(): number {
    return this.settings.jumpSpeed;
  }
  setJumpSpeed(speed: number): void {
    this.settings.jumpSpeed = speed;
  }
  getGravity(): number {
    return this.settings.gravity;
  }
  setGravity(gravity: number): void {
    this.settings.gravity = gravity;
  }
  getMaxFallingSpeed(): number {
    return this.settings.maxFallingSpeed;
  }
  setMaxFallingSpeed(speed: number): void {
    this.settings.maxFallingSpeed = speed;
  }
  getLadderClimbingSpeed(): number {
    return this.settings.ladderClimbingSpeed;
  }
  setLadderClimbingSpeed(speed: number): void {
    this.settings.ladderClimbingSpeed = speed;
  }
}
