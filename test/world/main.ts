import { startWorld } from './world.ts';

// Always the same ports where they are free, so that a source added yesterday still works.
const FIRST_PORT = 47_810;

/**
 * The lines below read from this object, so none of them is printed if the start fails.
 */
const world = await startWorld(FIRST_PORT);
console.log(`M3U playlist: ${world.media.playlistUrl}`);
console.log(`Messy M3U:    ${world.playlists.linkUrl}`);
console.log(`TV guide:     ${world.guides.guideUrl}`);
console.log(`Film:         ${world.media.filmUrl}, six minutes: ${world.media.longFilmUrl}`);
console.log(`Live channel: ${world.media.liveUrl}, one that ends: ${world.media.endingUrl}`);
console.log(`HLS:          ${world.media.hlsUrl}`);
console.log(`Addon:        ${world.addons.url}/manifest.json`);
const { baseUrl, username, password } = world.xtream.config;
console.log(`Xtream:       ${baseUrl}, user ${username}, password ${password}`);
console.log(`Another one:  ${world.kidsXtream.config.baseUrl}, for the same user`);
const { url, account } = world.backend;
// The PIN is plain text here and doesn't follow the account as the address and password do.
console.log(
  `Account:      ${account.user.email}, password ${account.password}; Paula's PIN is 1234`,
);
console.log(
  `Films:        ${url}/films?slow makes the film database slow, ?silent, ?failing or ?well`,
);
console.log(`Updates:      ${url}/updates?optional offers one, ?required or ?none`);
console.log(`Mailed codes: ${url}/mail`);
console.log(`TV sign-in:   ${url}/device approves or refuses the code that a TV shows`);
console.log(
  `Simkl:        ${url}/simkl approves or refuses the PIN that Orvy shows, or lets it expire`,
);
console.log(`Stremio:      ${world.stremio.email}, password ${world.stremio.password}`);

/** What Orvy must be told to use this world. */
export const startOptions = ['--backend', world.backend.url, '--images', world.pictures.origin];
