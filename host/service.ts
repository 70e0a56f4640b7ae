/** A service that holds something open until its host ends. */
export type Running<Service> = Service & { close(): Promise<void> };
