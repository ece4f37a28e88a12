/*
 * Turns the picture that FindPicture gives into quads for a widget. OnFill works out one Area, the
 * rectangle to cover with its matching texture rectangle and colour, and hands it to the way of
 * filling that mType picks: whole, in nine slices, in tiles or in part. Padding and flips are
 * already in the Area by then, so the ways of filling need not know of them.
 */
#include "engine/widget/WidgetBasicSprite.h"

#include <cmath>

namespace engine {

/// Where a picture goes, and which part of the texture it is.
struct WidgetBasicSprite::Area {
    Rect place;
    Rect uv;
    ByteColor color;

    /// Adds the part between two points, given in 0..1 of the area.
    void Add(WidgetGeometry& geometry, glm::vec2 low, glm::vec2 high) const {
        geometry.AddQuad(Part(place, low, high), Part(uv, low, high), color);
    }
    // Works for negative sizes too, which flipped pictures have: the part from 0.5 to 1 of x 1 and
    // width -1 is x 0.5 and width -0.5.
    static Rect Part(const Rect& whole, glm::vec2 low, glm::vec2 high) {
        return {whole.x + whole.width * low.x, whole.y + whole.height * low.y, whole.width * (high.x - low.x),
                whole.height * (high.y - low.y)};
    }
    /// Adds any quad, by its corners in 0..1 of the area.
    void Add(WidgetGeometry& geometry, const std::array<glm::vec2, 4>& corners) const {
        for (const glm::vec2 corner : corners) {
            geometry.vertices.emplace_back(place.x + place.width * corner.x, place.y + place.height * corner.y, 0);
            geometry.uvs.emplace_back(uv.x + uv.width * corner.x, uv.y + uv.height * corner.y);
            geometry.colors.push_back(color);
        }
    }
};

namespace {

/// A quarter of a turn about `center`, clockwise from `start` over `corner` to `end`.
struct Quarter {
    glm::vec2 center, start, corner, end;
};
constexpr Quarter One[] = {{{0, 0}, {0, 1}, {1, 1}, {1, 0}}};
constexpr Quarter Two[] = {{{0.5f, 0}, {0, 0}, {0, 1}, {0.5f, 1}}, {{0.5f, 0}, {0.5f, 1}, {1, 1}, {1, 0}}};
constexpr Quarter Four[] = {{{0.5f, 0.5f}, {0.5f, 1}, {1, 1}, {1, 0.5f}},
                            {{0.5f, 0.5f}, {1, 0.5f}, {1, 0}, {0.5f, 0}},
                            {{0.5f, 0.5f}, {0.5f, 0}, {0, 0}, {0, 0.5f}},
                            {{0.5f, 0.5f}, {0, 0.5f}, {0, 1}, {0.5f, 1}}};

/// The part of a quarter that a hand has passed after `amount` of its way.
std::array<glm::vec2, 4> Sweep(const Quarter& quarter, float amount) {
    // Up to half of the way the hand crosses the side from start to corner. At a third, 30
    // degrees, it is 0.58 along that side; at half the tangent is 1, which is the corner itself.
    const float angle = amount * glm::radians(90.0f);
    if (amount <= 0.5f) {
        const glm::vec2 edge = quarter.start + (quarter.corner - quarter.start) * std::tan(angle);
        // The repeated point folds the quad into a triangle.
        return {quarter.center, quarter.start, edge, edge};
    }
    // Past the corner the angle that is left counts, so that the edge reaches end when amount is 1
    // and the tangent 0.
    const glm::vec2 edge = quarter.end + (quarter.corner - quarter.end) * std::tan(glm::radians(90.0f) - angle);
    return {quarter.center, quarter.start, quarter.corner, edge};
}

std::pair<const Quarter*, int> QuartersOf(WidgetBasicSprite::FillDirection direction) {
    if (direction == WidgetBasicSprite::FillDirection::Radial90) return {One, 1};
    if (direction == WidgetBasicSprite::FillDirection::Radial180) return {Two, 2};
    return {Four, 4};
}

}  // namespace

void WidgetBasicSprite::OnFill(WidgetGeometry& geometry, Color color) {
    Picture picture;
    if (!FindPicture(picture) || mWidth == 0 || mHeight == 0) return;

    const Rect whole = LocalRect();
    // Padding moves all sides inwards: with the full region, 0.1 on the left and 0.2 on the right
    // put the picture at 0.1 to 0.8 of the width.
    const glm::vec2 low(mDrawRegion.x + picture.padding.x, mDrawRegion.y + picture.padding.y);
    const glm::vec2 high(mDrawRegion.z - picture.padding.z, mDrawRegion.w - picture.padding.w);
    Area area{Area::Part(whole, low, high), {}, ByteColor(color)};
    // Pictures are measured from the top of the texture, but uv from its bottom: y 10 and height
    // 20 in 100 pixels give 1 - 0.3 = 0.7.
    area.uv = {picture.place.x / picture.textureSize.x,
               1 - (picture.place.y + picture.place.height) / picture.textureSize.y,
               picture.place.width / picture.textureSize.x, picture.place.height / picture.textureSize.y};
    // The values of Flip serve as bits, and Both, 3, sets the two. Starting at the far edge with a
    // negative size mirrors the picture.
    const int flip = static_cast<int>(mFlip);
    if (flip & 1) area.uv = {area.uv.x + area.uv.width, area.uv.y, -area.uv.width, area.uv.height};
    if (flip & 2) area.uv = {area.uv.x, area.uv.y + area.uv.height, area.uv.width, -area.uv.height};

    switch (mType) {
        case Type::Simple:
            area.Add(geometry, {0, 0}, {1, 1});
            break;
        case Type::Sliced:
            FillSliced(geometry, area, picture);
            break;
        case Type::Tiled:
            FillTiled(geometry, area, picture);
            break;
        case Type::Filled:
            FillPart(geometry, area);
            break;
    }
}

void WidgetBasicSprite::FillSliced(WidgetGeometry& geometry, const Area& area, const Picture& picture) const {
    // Borders that have no room shrink together.
    const glm::vec4& border = picture.border;
    // Borders of 20 each in a width of 30 give 0.75, so both become 15 and no middle is left. The
    // lower bound of 1 avoids dividing by zero when there are no borders.
    const float squeezeX = std::min(1.0f, area.place.width / std::max(border.x + border.z, 1.0f));
    const float squeezeY = std::min(1.0f, area.place.height / std::max(border.y + border.w, 1.0f));
    const glm::vec2 size = glm::vec2(picture.place.width, picture.place.height) * picture.unitsPerPixel;
    const float x[] = {0, border.x * squeezeX, area.place.width - border.z * squeezeX, area.place.width};
    const float y[] = {0, border.y * squeezeY, area.place.height - border.w * squeezeY, area.place.height};
    // The full borders count here, so a squeezed border still shows its whole picture, only
    // smaller.
    const float u[] = {0, border.x / size.x, 1 - border.z / size.x, 1};
    const float v[] = {0, border.y / size.y, 1 - border.w / size.y, 1};
    for (int column = 0; column < 3; ++column)
        for (int row = 0; row < 3; ++row) {
            const Rect place{area.place.x + x[column], area.place.y + y[row], x[column + 1] - x[column],
                             y[row + 1] - y[row]};
            if (place.width <= 0 || place.height <= 0) continue;
            geometry.AddQuad(place, Area::Part(area.uv, {u[column], v[row]}, {u[column + 1], v[row + 1]}), area.color);
        }
}

void WidgetBasicSprite::FillTiled(WidgetGeometry& geometry, const Area& area, const Picture& picture) const {
    const glm::vec2 tile = glm::vec2(picture.place.width, picture.place.height) * picture.unitsPerPixel;
    // This also keeps the steps of the loops below from being zero, which would never end.
    if (tile.x < 1 || tile.y < 1) return;
    for (float y = 0; y < area.place.height; y += tile.y)
        for (float x = 0; x < area.place.width; x += tile.x) {
            // The last tile of a row or column is cut, not shrunk: 100 units in tiles of 40 end
            // with one of 20 that shows half of the picture.
            const glm::vec2 size(std::min(tile.x, area.place.width - x), std::min(tile.y, area.place.height - y));
            geometry.AddQuad({area.place.x + x, area.place.y + y, size.x, size.y},
                             Area::Part(area.uv, {0, 0}, size / tile), area.color);
        }
}

void WidgetBasicSprite::FillPart(WidgetGeometry& geometry, const Area& area) const {
    if (mFillAmount <= 0) return;
    if (mFillDirection == FillDirection::Horizontal || mFillDirection == FillDirection::Vertical) {
        const glm::vec2 axis = mFillDirection == FillDirection::Horizontal ? glm::vec2(1, 0) : glm::vec2(0, 1);
        // At 0.25 horizontally the fill covers 0 to 0.25, or 0.75 to 1 when inverted.
        const glm::vec2 rest = axis * (1 - mFillAmount);
        if (mInvert)
            area.Add(geometry, rest, {1, 1});
        else
            area.Add(geometry, {0, 0}, glm::vec2(1) - rest);
        return;
    }
    const auto [quarters, count] = QuartersOf(mFillDirection);
    for (int i = 0; i < count; ++i) {
        // Quarters fill one after another: 0.6 of four is 2.4, which gives 1, 1 and 0.4, and the
        // loop stops at the fourth.
        const float amount = Clamp01(mFillAmount * float(count) - float(i));
        if (amount <= 0) break;
        auto corners = Sweep(quarters[i], amount);
        // Mirrors the shape but not the picture, as uvs follow the corners; the hand now turns
        // counterclockwise.
        if (mInvert)
            for (glm::vec2& corner : corners) corner.x = 1 - corner.x;
        area.Add(geometry, corners);
    }
}

// Values go through the setters, which clamp the fill and mark the widget as changed.
void WidgetBasicSprite::DescribeProperties(PropertyList<WidgetBasicSprite>& list) {
    list.Add<&WidgetBasicSprite::FillAmount, &WidgetBasicSprite::SetFillAmount>("fillAmount");
    list.Add<&WidgetBasicSprite::GetFlip, &WidgetBasicSprite::SetFlip>("flip");
    list.Add<&WidgetBasicSprite::GetType, &WidgetBasicSprite::SetType>("type");
}

}  // namespace engine
