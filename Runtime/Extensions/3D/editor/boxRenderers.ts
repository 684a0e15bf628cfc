/*
 * Makes the two renderer classes that show a box in the editor, on top of base classes given by
 * the rendering service. The flat one shows a single face image, or a drawn rectangle if there is
 * none. The 3D one shows a mesh with all the faces, plus a faint footprint on the 2D canvas. Both
 * read the object's content again at each update, and destroy what they created when they leave
 * the scene.
 */
import type { ObjectJsImplementation, Project } from '@core/library';
import type { ResourcesLoader } from '@editor/resources/ResourcesLoader';
import { BoxFaces } from '@runtime/drawing/box/BoxFaces';
import type { ObjectsRenderingService } from '../../JsExtension';
import type { CubeContent, FaceName } from '../Cube3DRuntimeObject';
import { faces } from './boxProperties';
import { FlatShape } from './FlatShape';

const contentOf = (box: ObjectJsImplementation) => box.content as CubeContent;
const isFaceVisible = (content: CubeContent, face: FaceName) => content[`${face}FaceVisible`] ?? true;

/** The image that stands for a box in 2D: that of the first face that shows one. */
function getFlatImageName(content: CubeContent): string | undefined {
  // A face without a stored visibility counts as visible. If the front is hidden and the back has
  // an image, the back's image is used.
  const face = faces.find((name) => isFaceVisible(content, name) && content[`${name}FaceResourceName`]);
  return face && content[`${face}FaceResourceName`];
}

export const makeFlatBoxRenderer = ({ RenderedInstance, CANVAS }: ObjectsRenderingService) =>
  class RenderedFlatBox3DInstance extends RenderedInstance<ObjectJsImplementation> {
    /**
     * This field comes first because the next two add their children to it as they are
     * initialized.
     */
    private readonly view = this.setCanvasObject(new CANVAS.Container());
    private readonly sprite = this.view.addChild(new CANVAS.Sprite({ anchor: 0.5 }));
    private readonly placeholder = new FlatShape('box', this.view.addChild(new CANVAS.Graphics()));

    static getThumbnail(
      project: Project,
      resourcesLoader: typeof ResourcesLoader,
      box: ObjectJsImplementation,
    ): string {
      const imageName = getFlatImageName(contentOf(box));
      // An image that is named but absent from the project's resources gives the icon of the box.
      return imageName && project.getResourcesManager().hasResource(imageName)
        ? resourcesLoader.getResourceFullUrl(project, imageName, {})
        : 'JsPlatform/Extensions/3d_box.svg';
    }

    override update(): void {
      const { sprite, placeholder } = this;
      const imageName = getFlatImageName(contentOf(this._associatedObjectConfiguration));
      // Exactly one of the sprite and the placeholder is visible at a time.
      sprite.visible = !!imageName;
      placeholder.view.visible = !imageName;
      if (imageName) {
        sprite.texture = this._canvasResourcesLoader.getCanvasTexture(this._project, imageName);
        // The size is applied as a scale relative to the texture, so it must be set after the
        // texture changes.
        sprite.setSize(this.getWidth(), this.getHeight());
      } else placeholder.update(this);
      this.placeAtCenter(this.view);
    }

    override onRemovedFromScene(): void {
      super.onRemovedFromScene();
      // This destroys the sprite and the placeholder with their container. Textures are not
      // included in the options, so they stay usable by other instances.
      this.view.destroy({ children: true, context: true });
    }

    /**
     * Only a missing width gives 100; a stored 0 is kept. The height and depth follow the same
     * rule.
     */
    override getDefaultWidth(): number {
      return contentOf(this._associatedObjectConfiguration).width ?? 100;
    }
    override getDefaultHeight(): number {
      return contentOf(this._associatedObjectConfiguration).height ?? 100;
    }
    override getDefaultDepth(): number {
      return contentOf(this._associatedObjectConfiguration).depth ?? 100;
    }
  };

export const makeBoxRenderer = ({
  Rendered3DInstance,
  CANVAS,
  CANVAS3D,
  rgbOrHexToHexNumber,
}: ObjectsRenderingService) =>
  class RenderedBox3DInstance extends Rendered3DInstance<ObjectJsImplementation> {
    private readonly footprint = new FlatShape('footprint', this.setCanvasObject(new CANVAS.Graphics()));
    /**
     * The box asks for its materials and image sizes through these callbacks, which tie it to the
     * resources of this project.
     */
    private readonly box = new BoxFaces({
      getMaterial: (name, { isBasic, isTransparent }) =>
        this._canvasResourcesLoader.getLoaded3DMaterial(this._project, name, {
          forceBasicMaterial: isBasic,
          useTransparentTexture: isTransparent,
        }),
      getPlainMaterial: (look) => this._canvasResourcesLoader.getPlain3DMaterial(this._project, look),
      getSize: (name) => this._canvasResourcesLoader.getCanvasTexture(this._project, name),
    });
    /**
     * Must stay below the box, whose mesh it hands to the base class.
     */
    private readonly mesh = this.setCanvas3DObject(this.box.mesh);
    /** A copy, because the editor changes the object's content in place. */
    private shownContent: CubeContent = {};

    override update(): void {
      this.footprint.update(this);
      this.placeAtCenter(this.footprint.view);

      const content = contentOf(this._associatedObjectConfiguration);
      const keys = Object.keys(content) as (keyof CubeContent)[];
      // The copy is replaced only when a member differs, so between changes the box is given the
      // very same object.
      if (keys.some((key) => content[key] !== this.shownContent[key])) this.shownContent = { ...content };
      const size = new CANVAS3D.Vector3(...this.get3DScale());
      // A missing or empty tint counts as white. The mask keeps the 24 bits of red, green and
      // blue.
      const tint = rgbOrHexToHexNumber(content.tint || '255;255;255') & 0xffffff;
      this.box.update(this.shownContent, (face) => isFaceVisible(content, face), size, tint);
      this.place3DAtCenter(this.mesh);
    }

    override onRemovedFromScene(): void {
      super.onRemovedFromScene();
      // The footprint and the faces are separate objects on two canvases, so each is destroyed on
      // its own.
      this.footprint.view.destroy();
      this.box.destroy();
    }

    override getDefaultWidth(): number {
      return contentOf(this._associatedObjectConfiguration).width ?? 100;
    }
    override getDefaultHeight(): number {
      return contentOf(this._associatedObjectConfiguration).height ?? 100;
    }
    override getDefaultDepth(): number {
      return contentOf(this._associatedObjectConfiguration).depth ?? 100;
    }
  };
