/*
 * Runs inside a job's thread and offers the jobs there.
 */
import { jobs } from '../../src/jobs.ts';
import { serveJobs } from './serve_jobs.ts';

serveJobs(jobs);
