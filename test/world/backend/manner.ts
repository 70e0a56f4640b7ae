type Json = Readonly<Record<string, unknown>>;

/** False is what the client takes for them when they are missing. */
const FALSE_WHEN_MISSING = new Set([
  'completed',
  'connected',
  'deleted',
  'email_verified',
  'enforce_single_device_playback',
  'has_more',
  'is_active',
  'is_default',
  'is_legacy',
  'is_protected',
  'needs_reauth',
  'reset',
]);
/** What a client stored is given back as it came. */
const NEVER_CHANGED = new Set(['config_values', 'data', 'identity', 'preferences', 'settings']);
/** The answer itself and the items of its lists. */
const LEVELS = 2;

/** How the backend words its answers. A test makes it as careless as clients must bear. */
export class BackendManner {
  /** Clients may ask for fewer. */
  pageSize = 200;
  /** What becomes of members that say nothing. */
  emptyMembers: 'told' | 'absent' | 'null' = 'told';
  /** Adds members that no client knows. */
  isTalkative = false;

  word(json: Json): Json {
    return this.object(json, LEVELS);
  }

  private object(json: Json, levels: number): Json {
    const members = Object.entries(json).flatMap(([name, value]) => {
      if (this.emptyMembers !== 'told' && saysNothing(name, value)) {
        return this.emptyMembers === 'null' ? [[name, null] as const] : [];
      }
      return [[name, NEVER_CHANGED.has(name) ? value : this.value(value, levels)] as const];
    });
    return {
      ...Object.fromEntries(members),
      ...(this.isTalkative && levels > 0 && { news: { since: 2027 } }),
    };
  }

  private value(value: unknown, levels: number): unknown {
    if (Array.isArray(value)) return value.map((item) => this.value(item, levels - 1));
    return isObject(value) ? this.object(value, levels - 1) : value;
  }
}

function saysNothing(name: string, value: unknown): boolean {
  if (value === false) return FALSE_WHEN_MISSING.has(name);
  const isEmpty = Array.isArray(value) && value.length === 0;
  return value === null || value === undefined || value === '' || isEmpty;
}

function isObject(value: unknown): value is Json {
  return typeof value === 'object' && value !== null;
}
