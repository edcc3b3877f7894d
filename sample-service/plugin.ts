import type { IncomingMessage, ServerResponse } from 'node:http'
import type { Connect, Plugin } from 'vite'
import { send, toRequest } from './http.ts'
import { createService, isForService } from './service.ts'

/** Runs the sample service inside Vite's own server, for `vite` and `vite preview` alike. */
export const sampleService = (): Plugin => {
  const service = createService()
  const install = ({ middlewares }: { middlewares: Connect.Server }) => {
    middlewares.use((incoming: IncomingMessage, outgoing: ServerResponse, next: Connect.NextFunction) => {
      if (!isForService(incoming.url ?? '/')) return next()
      const serve = async () => send(await service(await toRequest(incoming)), outgoing)
      // A rejected promise would end the whole server; who has hung up needs no answer.
      serve().catch((error) => outgoing.destroyed || next(error))
    })
  }
  return { name: 'sample-service', configureServer: install, configurePreviewServer: install }
}
