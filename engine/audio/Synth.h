#pragma once

#include <cstdint>
#include <string_view>
#include <vector>

namespace engine {

// Plays a sound's description. Each line is a voice, and all of them sound together:
//
//   noise  length=0.3 low=2500 gain=0.8 attack=0.002 decay=12      a burst of noise below a pitch
//   tone   length=0.1 pitch=900 to=300 wave=square                 a tone that glides
//   tune   beat=0.25 wave=triangle notes=C4 E4 G4:2 - C5+E5        notes with lengths in beats; "-" is a rest
//
// A sound that goes round without a seam begins with "loop length=2". In it a noise or a tone without a length is
// steady, and what lasts beyond the end goes on at the beginning.
//
// Every voice takes: at (seconds), gain, attack (seconds), decay (how fast it fades, 0 = not), low and high (Hz, the
// bounds of what passes), echo (seconds). Waves: sine, square, triangle, saw. "#" starts a comment.
// Throws ParseError with the number of the line.
std::vector<std::int16_t> Synthesise(std::string_view description, int rate);

}  // namespace engine
