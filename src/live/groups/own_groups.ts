/** Groups that no source has: what the viewer keeps, and what was watched last. */
export const MY_CHANNELS_GROUP = '__live_picker_my_channels__';
export const RECENT_CHANNELS_GROUP = '__live_picker_recents__';
