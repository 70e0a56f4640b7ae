/** The app runs without the backend, and this device doesn't know enough to go on alone. */
export class ServerUnreachableAtLaunch extends Error {
  override readonly name = 'ServerUnreachableAtLaunch';

  constructor() {
    super('The server could not be reached at launch');
  }
}
