/*
 * Names the classes without defining them, so that headers can use pointers and references to them
 * without including their definitions.
 */
#pragma once

namespace engine {
class Object;
class Node;
class Layer;
class ColorLayer;
class Scene;
class Sprite;
class NineSprite;
class Texture;
class Widget;
class Button;
class CheckBox;
class EditBox;
class ImageView;
class ListView;
class LoadingBar;
class Panel;
class ScrollView;
class Text;
class WebView;
class Action;
struct Touch;
} // namespace engine

namespace ss {
class Player;
class ResourceManager;
} // namespace ss
