/*
 * Shifts the finished quads of a text sideways, line by line. Each line is gone through twice:
 * once to count its places and find the one that stays put, once to move each character by its
 * distance from that place. The generator tells which vertices belong to which character.
 */
#include "ui/widgets/text/TextSpacing.h"

#include "engine/core/D.h"
#include "host/base/Text.h"
#include "host/canvas/Text.h"
#include "host/objects/GameObject.h"

REGISTER(TextSpacing);

namespace {

// The place in the line that stays where it is.
float AnchorOf(const TextSpacing::Line& line, HorizontalAligmentType alignment) {
  // Two characters make 12 vertices and a last place of 1, so the centre lies at 0.5.
  auto last = float(line.VertexCount / 6 - 1);
  return alignment == HorizontalAligmentType::Left ? 0 : alignment == HorizontalAligmentType::Center ? last / 2 : last;
}

// Tags and the second halves of characters take no place.
bool TakesPlace(const host::TextGenerator::Character& character) { return character.vertex >= 0 || character.width > 0; }

}  // namespace

void TextSpacing::ModifyMesh(host::UIMesh& mesh) {
  if (!ActiveAndEnabled() || mesh.vertices.empty()) return;
  auto* text = GetComponent<host::Text>();
  if (!text) return VlkGame::D::Error("Missing Text component");
  const host::TextGenerator& generator = text->Generator();
  // The anchors run three to a row, so the remainder is the column: MiddleCenter, 4, gives 1,
  // Center.
  auto alignment = HorizontalAligmentType(int(text->Alignment()) % 3);

  std::span rest(generator.Characters());
  for (std::string_view words : host::Split(generator.Text(), "\n")) {
    auto characters = rest.first(std::min(host::Utf16Length(words), rest.size()));
    // The extra one skips the line feed, which the last line lacks.
    rest = rest.subspan(std::min(characters.size() + 1, rest.size()));
    float place = -AnchorOf(Line(0, int(std::ranges::count_if(characters, TakesPlace))), alignment);
    for (const auto& character : characters) {
      // An outline before this effect has copied all vertices.
      for (size_t at = size_t(character.vertex); character.vertex >= 0 && at + 4 <= mesh.vertices.size();
           at += generator.Vertices().size())
        for (host::UIVertex& corner : std::span(mesh.vertices).subspan(at, 4)) corner.position.x += spacing_ * place;
      // Blanks move the place on although they have no quad; tags do not.
      if (TakesPlace(character)) ++place;
    }
  }
}
